/*
 * Lays out the editor: videos and export, the text of the selected video and the shared design on
 * one side, the preview on the other, and the finished videos below. The selected video and the
 * template in the workflow state drive all parts, so selecting a tile changes text and preview
 * together. Keys decide which parts start afresh on such a change.
 */
import { useTranslation } from 'react-i18next'
import { BackButton } from '../../../kit/controls/BackButton'
import { setLayerText } from '../design/layerTexts'
import { useVideoKeys } from '../editor/useVideoKeys'
import { FixedTextsPanel } from '../panels/FixedTextsPanel'
import { FreeformTextsPanel } from '../panels/FreeformTextsPanel'
import { TimeLimitContext } from '../work/timeLimit'
import { isFreeform } from '../work/titleTemplates'
import { useTitleWorkflow } from '../workflow/titleWorkflow'
import { BatchTitleCard } from './BatchTitleCard'
import { LayersEditor } from './LayersEditor'
import { TemplateChooser } from './TemplateChooser'
import { TitleCard } from './TitleCard'
import { TitleCardResults } from './TitleCardResults'
import { TitlePreviewPane } from './TitlePreviewPane'

/** The videos, what each of them says, and the design of all. */
export function TitleCreateView({ onBack }: { onBack(): void }) {
  const { t } = useTranslation()
  const { state, actions } = useTitleWorkflow()
  const { videos, selectedVideo, templateId, timeLimit } = state
  const place = useVideoKeys((way) => {
    // There is no wrapping around. With two videos and the second selected, a way of 1 leads to
    // index 2, which is undefined, and the selection stays.
    const next = selectedVideo && videos[videos.indexOf(selectedVideo) + way]
    if (next) actions.handleSelectVideo(next.id)
  })
  // Content and preview are keyed by the video, the layers by the template, so no local state,
  // such as a chosen layer, is carried over to another one. BatchTitleCard has no key and stays
  // mounted while the selection moves.
  return (
    <>
      <BackButton className="self-start" onClick={onBack}>
        {t('autoThumbnail.backToList')}
      </BackButton>
      <div ref={place} className="grid grid-cols-1 items-start gap-6 lg:grid-cols-[1fr_auto]">
        <div className="grid min-w-0 grid-cols-1 gap-6">
          <BatchTitleCard />
          <TitleCard title={t('autoThumbnail.contentTitle')} description={selectedVideo?.fileName}>
            <Content key={selectedVideo?.id} />
          </TitleCard>
          <TitleCard
            title={t('autoThumbnail.settingsTitle')}
            description={t('autoThumbnail.settingsHint')}
          >
            <TimeLimitContext value={timeLimit}>
              <TemplateChooser />
              <LayersEditor key={templateId} />
            </TimeLimitContext>
          </TitleCard>
        </div>
        <TitlePreviewPane key={selectedVideo?.id} />
      </div>
      <TitleCardResults />
    </>
  )
}

/** What the selected video says. */
function Content() {
  const { t } = useTranslation()
  const { state, actions } = useTitleWorkflow()
  const { selectedVideo, selectedConfig, templateId } = state
  // Without a video there is nothing to write to, so a hint appears, and the custom template has
  // its own.
  if (!selectedVideo) {
    return (
      <p className="text-muted-foreground text-sm">
        {t(`autoThumbnail.${templateId === 'custom' ? 'contentHintShared' : 'contentHintNoVideo'}`)}
      </p>
    )
  }
  // A freeform template keeps its texts in one value, so setLayerText puts the edited layer into
  // the current texts and the whole is handed over. The panel for fixed templates reports its
  // changes in the form handleContentChange takes.
  return isFreeform(selectedConfig) ? (
    <FreeformTextsPanel
      config={selectedConfig}
      isWriting={false}
      onFocus={() => {}}
      onChange={(id, text) =>
        actions.handleContentChange({ texts: setLayerText(selectedConfig.texts, id, text) })
      }
    />
  ) : (
    <FixedTextsPanel
      templateId={templateId}
      config={selectedConfig}
      onChange={actions.handleContentChange}
    />
  )
}
