/*
 * Edits the one text in time that it is given: its words, its look, and the spread of that look to
 * other texts. Nothing is held here, so each keystroke and change of style goes through
 * `changeClip` to the store and comes back as a new `clip`. The two buttons below pass the clip on
 * to the store, for this video or for all.
 */
import { useTranslation } from 'react-i18next'
import { LONGEST_CLIP_TEXT } from '../../../../../common/editor'
import { Button } from '../../../../kit/controls/Button'
import { Textarea } from '../../../../kit/controls/Textarea'
import { TextStyleFields } from '../../../../timeline/text/TextStyleFields'
import { formatClipTimes, type TextClip } from '../../clips/textClip'
import { useTitleCardStore } from '../../work/titleWork'
import { LANE_ICONS } from './lanes'
import { useClipChanges } from './useTextClips'

/** Of the field with the words of the selected text. */
export const CLIP_TEXT_ID = 'title-clip-text'

/** What a text in time says, how it looks, and which others are to look the same. */
export function ClipSettings({ clip }: { clip: TextClip }) {
  const { t } = useTranslation()
  const { state, actions } = useTitleCardStore()
  // `changeClip` merges only the top level of a clip. A change of style therefore sends the whole
  // look with the changed fields laid over it; the bare change would drop the other fields of the
  // look.
  const { changeClip } = useClipChanges()
  // With fewer than two videos there are no others to reach, so the button for all of them is
  // disabled.
  const count = state.videos.length
  // Serves as heading and as the label of the field for screen readers, and in lower case within a
  // sentence.
  const lane = t(`titleWorkflow.texts.lane.${clip.lane}`)
  const Icon = LANE_ICONS[clip.lane]
  return (
    <>
      <h2 className="flex items-center gap-2 font-medium">
        <Icon aria-hidden className="size-4 shrink-0" />
        {lane}
        <span className="ms-auto font-normal text-muted-foreground text-xs tabular-nums">
          {formatClipTimes(clip)}
        </span>
      </h2>
      <Textarea
        id={CLIP_TEXT_ID}
        rows={2}
        maxLength={LONGEST_CLIP_TEXT}
        aria-label={lane}
        placeholder={t('titleWorkflow.texts.newText')}
        value={clip.text}
        onChange={({ currentTarget }) => changeClip(clip.id, { text: currentTarget.value })}
      />
      <TextStyleFields
        spec={clip.look}
        onChange={(change) => changeClip(clip.id, { look: { ...clip.look, ...change } })}
      />
      <div className="grid gap-2 border-t pt-3">
        <p className="text-muted-foreground text-xs">
          {t('titleWorkflow.texts.applyLook', { lane: lane.toLocaleLowerCase('vi') })}
        </p>
        <div className="flex flex-wrap gap-2">
          <Button
            variant="outline"
            size="sm"
            onClick={() => actions.handleApplyLook(clip, 'video')}
          >
            {t('titleWorkflow.texts.applyVideo')}
          </Button>
          <Button
            variant="outline"
            size="sm"
            disabled={count < 2}
            onClick={() => actions.handleApplyLook(clip, 'all')}
          >
            {t('titleWorkflow.texts.applyAll', { count })}
          </Button>
        </div>
      </div>
    </>
  )
}
