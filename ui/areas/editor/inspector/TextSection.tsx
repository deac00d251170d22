/*
 * Edits the words and the style of a text clip, with the karaoke and animation sections below.
 * Typing and changes of the font size are live edits, each grouped under a gesture name that holds
 * the clip's id, and other style changes are single edits. Both go through `withText`, which
 * merges a partial change into the clip.
 */
import { flushSync } from 'react-dom'
import { useTranslation } from 'react-i18next'
import { type EditorClip, LONGEST_CLIP_TEXT, type TextSpec } from '../../../../common/editor'
import { Textarea } from '../../../kit/controls/Textarea'
import { useWork } from '../../../project/work'
import { TextStyleFields } from '../../../timeline/text/TextStyleFields'
import { changeClip } from '../document/editorDocument'
import { editorWork } from '../work/editorWork'
import { useStepKeys } from '../work/useStepKeys'
import { InspectorSection } from './InspectorSection'
import { KaraokeSection } from './KaraokeSection'
import { OverlayAnimationSection } from './OverlayAnimationSection'

interface OfText {
  id: string
  text: TextSpec
}

/**
 * Merges into the text the clip has when the edit runs, so an older render can't undo newer
 * changes; `text` is only the fallback.
 */
const withText =
  (text: TextSpec, change: Partial<TextSpec>) =>
  (clip: EditorClip): EditorClip => ({ ...clip, text: { ...(clip.text ?? text), ...change } })

/** What a text says, and how it looks. */
export function TextSection({ clip }: { clip: EditorClip }) {
  const { t } = useTranslation()
  const { actions } = useWork(editorWork)
  const { id, text } = clip
  if (!text) return null
  // A change that holds `fontSize` joins this gesture, which `onRelease` ends. Anything else, such
  // as a colour, is an edit by itself.
  const sizing = `sizing ${id}`
  return (
    <>
      <InspectorSection title={t('videoEditor.textPanel.badge')} isTitleHidden>
        <ContentField key={id} id={id} text={text} />
        <TextStyleFields
          spec={text}
          onChange={(change) =>
            change.fontSize === undefined
              ? actions.edit(changeClip, id, withText(text, change))
              : actions.editLive(sizing, changeClip, id, withText(text, change))
          }
          onRelease={() => actions.endGesture(sizing)}
        />
      </InspectorSection>
      <KaraokeSection clip={clip} />
      <OverlayAnimationSection clip={clip} texts="textAnim" />
    </>
  )
}

/**
 * The caller gives it the clip's id as its key, so choosing another text mounts a new field
 * instead of carrying over the state of the last one.
 */
function ContentField({ id, text }: OfText) {
  const { t } = useTranslation()
  const { actions } = useWork(editorWork)
  const typing = `typing ${id}`
  const { stepKeys } = useStepKeys({
    text: text.content,
    write: (content) => actions.editLive(typing, changeClip, id, withText(text, { content })),
    stepOfVideo(step, field) {
      // The step has to be rendered before `select` runs, or the selection would cover the old
      // text and not the one just brought back.
      flushSync(actions[step])
      field.select() // the user types it anew
    },
    onLeave: () => actions.endGesture(typing),
  })
  return (
    <Textarea
      {...stepKeys}
      rows={2}
      maxLength={LONGEST_CLIP_TEXT}
      aria-label={t('videoEditor.textPanel.badge')}
      placeholder={t('videoEditor.textPanel.contentPlaceholder')}
      value={text.content}
    />
  )
}
