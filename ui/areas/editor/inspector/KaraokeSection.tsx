/*
 * Sets the colour of the karaoke words of a text, or takes the karaoke away. The colour can be
 * picked only while karaokeMatchesContent holds for the content and the stored words; otherwise a
 * notice stands in its place. Taking it away clears the whole field, words and colour included,
 * and the section disappears with it.
 */
import { useTranslation } from 'react-i18next'
import type { EditorClip } from '../../../../common/editor'
import { Button } from '../../../kit/controls/Button'
import { useWork } from '../../../project/work'
import { ColorSwatchRow } from '../../../timeline/text/TextStyleFields'
import { changeClip } from '../document/editorDocument'
import { karaokeMatchesContent } from '../document/karaoke'
import { editorWork } from '../work/editorWork'
import { InspectorSection } from './InspectorSection'

/** The words that light up while they are spoken. */
export function KaraokeSection({ clip: { id, text, karaoke } }: { clip: EditorClip }) {
  const { t } = useTranslation()
  const { actions } = useWork(editorWork)
  // Stands after the hooks, since React needs the same hooks on each render. A text without
  // karaoke is a normal case and simply shows nothing here.
  if (!text || !karaoke) return null
  return (
    <InspectorSection
      title={t('videoEditor.karaoke.title')}
      hint={t('videoEditor.karaoke.hint', { count: karaoke.words.length })}
    >
      {karaokeMatchesContent(text.content, karaoke) ? (
        <ColorSwatchRow
          label={t('videoEditor.karaoke.color')}
          value={karaoke.color}
          onSelect={(color) =>
            actions.edit(changeClip, id, (own) => ({ ...own, karaoke: { ...karaoke, color } }))
          }
        />
      ) : (
        <p className="text-sm">{t('videoEditor.karaoke.outOfSync')}</p>
      )}
      <Button
        variant="outline"
        size="sm"
        className="w-fit"
        onClick={() => actions.edit(changeClip, id, (own) => ({ ...own, karaoke: undefined }))}
      >
        {t('videoEditor.karaoke.off')}
      </Button>
    </InspectorSection>
  )
}
