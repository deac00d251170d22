import type { KeyboardEvent } from 'react'
import { flushSync } from 'react-dom'
import { useTranslation } from 'react-i18next'
import { type EditorClip, LONGEST_CLIP_TEXT, type TextSpec } from '../../../../common/editor'
import { Textarea } from '../../../kit/controls/Textarea'
import { useWork } from '../../../project/work'
import { TextStyleFields } from '../../../timeline/text/TextStyleFields'
import { changeClip } from '../document/editorDocument'
import { editorWork } from '../work/editorWork'
import { stepOf } from '../work/stepKeys'
import { InspectorSection } from './InspectorSection'
import { KaraokeSection } from './KaraokeSection'
import { OverlayAnimationSection } from './OverlayAnimationSection'

/** What a text says, and how it looks. */
export function TextSection({ clip }: { clip: EditorClip }) {
  const { t } = useTranslation()
  const { actions } = useWork(editorWork)
  const { id, text } = clip
  if (!text) return null

  /** By its letters alone, a field couldn't take back what was done before. */
  function onKeyDown(event: KeyboardEvent<HTMLTextAreaElement>) {
    const step = stepOf(event)
    if (!step) return
    event.preventDefault()
    flushSync(actions[step])
    event.currentTarget.select() // the user types it anew
  }
  const [typing, sizing] = [`typing ${id}`, `sizing ${id}`]
  const withText = (change: Partial<TextSpec>) => (own: EditorClip) => ({
    ...own,
    text: { ...(own.text ?? text), ...change },
  })
  return (
    <>
      <InspectorSection title={t('videoEditor.textPanel.badge')} isTitleHidden>
        <Textarea
          key={id}
          rows={2}
          maxLength={LONGEST_CLIP_TEXT}
          aria-label={t('videoEditor.textPanel.badge')}
          placeholder={t('videoEditor.textPanel.contentPlaceholder')}
          value={text.content}
          onChange={({ currentTarget: { value } }) =>
            actions.editLive(typing, changeClip, id, withText({ content: value }))
          }
          onKeyDown={onKeyDown}
          onBlur={() => actions.endGesture(typing)}
        />
        <TextStyleFields
          spec={text}
          onChange={(change) =>
            change.fontSize === undefined
              ? actions.edit(changeClip, id, withText(change))
              : actions.editLive(sizing, changeClip, id, withText(change))
          }
          onRelease={() => actions.endGesture(sizing)}
        />
      </InspectorSection>
      <KaraokeSection clip={clip} />
      <OverlayAnimationSection clip={clip} texts="textAnim" />
    </>
  )
}
