/*
 * Shows the subtitle card of the assistant, whose state lives outside of it: the run, the karaoke
 * switch and the entrance are atoms of the editor's work, and the clip to caption is derived from
 * the document. What appears hinges on knowsWords. When it is false, an offer stands in for the
 * controls and starts the captioning itself once it is ready; when it is true, the settings, the
 * ask button and the outcome are there; for any other value the card has only its title.
 */
import { useAtom } from '@xstate/store-react'
import { Captions } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { Label } from '../../../../kit/controls/Label'
import { PresetToggleGroup } from '../../../../kit/controls/PresetToggleGroup'
import { SettingField } from '../../../../kit/controls/SettingField'
import { Switch } from '../../../../kit/controls/Switch'
import { useFileProblemText } from '../../../../media/fileProblems'
import { useKnowsWords } from '../../../../media/knowsWords'
import { SubtitlesOffer } from '../../../../media/SubtitlesOffer'
import { useLaterWork, useWork } from '../../../../project/work'
import { editorWork, useEditorDocument } from '../../work/editorWork'
import { type CaptionRun, clipToCaption } from '../work/autoCaptions'
import { AiCard, AskButton, Problem, useOutcomeInSight } from './AiCard'

const CAPTION_ENTRANCE_OPTIONS = ['pop', 'fade', 'none'] as const

/** Writes subtitles for what is said in the selected clip. */
export function AutoCaptionPanel() {
  const { t } = useTranslation()
  const { captions } = useWork(editorWork).assistant
  // Looked up only when the offer reports that it is ready, because there may be no work any more
  // by then, and then nothing is started.
  const laterWork = useLaterWork(editorWork)
  // Undefined when the document has no clip to caption, which turns off the ask button and has the
  // subtitle say what is needed.
  const clipId = useEditorDocument((document) => clipToCaption(document)?.clip.id)
  const isReady = clipId !== undefined
  const run = useAtom(captions.run)
  const karaoke = useAtom(captions.karaoke)
  const anim = useAtom(captions.anim)
  const knowsWords = useKnowsWords()
  const isRunning = run.kind === 'running'
  const outcome = useOutcomeInSight(isRunning)
  // The new subtitles are selected then.
  const need = run.kind === 'done' ? 'needOther' : 'needClip'
  return (
    <AiCard
      icon={Captions}
      title={t('videoEditor.autoCaption.title')}
      subtitle={t(`videoEditor.autoCaption.${isReady || knowsWords === false ? 'ready' : need}`)}
    >
      {knowsWords === false && (
        <SubtitlesOffer onReady={() => laterWork()?.assistant.captions.create(clipId)} />
      )}
      {knowsWords && (
        <>
          <Label className="justify-between gap-3">
            {t('videoEditor.autoCaption.karaoke')}
            <Switch checked={karaoke} onCheckedChange={(isOn) => captions.karaoke.set(isOn)} />
          </Label>
          <SettingField label={t('videoEditor.autoCaption.anim')}>
            <PresetToggleGroup
              aria-label={t('videoEditor.autoCaption.anim')}
              className="w-full flex-wrap *:grow"
              value={anim ?? 'none'}
              presets={CAPTION_ENTRANCE_OPTIONS.map((value) => ({
                value,
                label: t(`videoEditor.transitionSection.${value}`),
              }))}
              onSelect={(value) => captions.anim.set(value === 'none' ? null : value)}
            />
          </SettingField>
          <AskButton
            icon={Captions}
            isBusy={isRunning}
            disabled={!isReady}
            onAsk={() => captions.create(clipId)}
            onCancel={captions.cancel}
          >
            {t(`videoEditor.autoCaption.${isRunning ? 'running' : 'action'}`)}
          </AskButton>
          <div ref={outcome} className="empty:hidden">
            <Outcome run={run} />
          </div>
        </>
      )}
    </AiCard>
  )
}

/**
 * Gives null for a run that has neither failed nor finished, so that the element around it stays
 * empty and its empty:hidden class takes it out of the layout.
 */
function Outcome({ run }: { run: CaptionRun }) {
  const { t } = useTranslation()
  const fileProblemText = useFileProblemText()
  if (run.kind === 'error') {
    // The run's own help comes first, then the text for its problem, then the general message
    // below. A null or undefined is what passes on to the next.
    const text = run.help ?? fileProblemText(run.problem)
    return <Problem>{text ?? t('videoEditor.autoCaption.failed')}</Problem>
  }
  if (run.kind !== 'done') return null
  // A count of 3 is told as added. With a count of 0, isUnclear decides between unclear and empty,
  // so a run that made nothing still says something.
  const { count } = run
  return (
    <p role="status" className="text-sm">
      {count > 0
        ? t('videoEditor.autoCaption.added', { count })
        : t(`videoEditor.autoCaption.${run.isUnclear ? 'unclear' : 'empty'}`)}
    </p>
  )
}
