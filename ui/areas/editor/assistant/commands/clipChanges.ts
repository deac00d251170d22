/*
 * Holds the changes that need more than the clip's own fields, such as splitting, copying or
 * layering. Each gets the document, the clip and the checked command, and gives the next document
 * or null. The entries check or convert the times of a command and leave the rest to the functions
 * of the document; trimming also has two helpers of its own here.
 */
import { clamp } from '../../../../../common/arithmetic'
import type { EditorClip } from '../../../../../common/editor'
import { canDetachAudioClip, detachAudio } from '../../document/assetClips'
import { copyBehind, deleteClips } from '../../document/clipList'
import { endOf, SAME_SEC } from '../../document/clipTimes'
import { freezeAt, rippleOnLane, splitClip, trimClipEdge, unfreeze } from '../../document/cutClips'
import {
  changeClip,
  type EditorDocument,
  findAsset,
  isTimedAsset,
} from '../../document/editorDocument'
import type { AiCommand, AiOperation } from './aiCommands'
import { moveToLayer } from './clipLayers'
import { EDITOR_LIMITS } from './limits'

/** The next document, or null where the command can't be followed. */
export type Change<Op extends AiOperation> = (
  document: EditorDocument,
  clip: EditorClip,
  command: AiCommand<Op>,
) => EditorDocument | null

/** What becomes of a clip among the others. */
export const LIST_CHANGES = {
  split(document, clip, { atSec }) {
    // The shorter of the two parts; it is negative where the second lies outside the clip, so that
    // is refused too.
    const shortest = Math.min(atSec - clip.startSec, endOf(clip) - atSec)
    if (shortest < EDITOR_LIMITS.clipMinSec - SAME_SEC) return null
    return splitClip(document, clip, atSec, [clip.id, crypto.randomUUID()])
  },
  trim: (document, clip, command) =>
    changeClip(document, clip.id, () => trimmed(document, clip, command)),
  delete: (document, { id }, { ripple }) =>
    ripple ? rippleOnLane(document, id) : deleteClips(document, [id]),
  duplicate: (document, { id }) => copyBehind(document, [id]),
  detachAudio: (document, clip) =>
    canDetachAudioClip(document, clip) ? detachAudio(document, clip.id) : null,
  layer: (document, clip, { to }) => moveToLayer(document, clip, to),
  // Here the second counts from the start of the clip, not of the timeline as in `split`. An
  // earlier freeze is lifted first, so the picture is picked from the running film.
  freeze: (document, clip, { atSec }) =>
    freezeAt(
      unfreeze(document, clip.id),
      clip.id,
      clip.startSec + clamp(atSec, 0, clip.durationSec),
    ),
} satisfies { [Op in AiOperation]?: Change<Op> }

/** A picture, a text or a shape lasts as long as is wanted, and a film as long as its file goes. */
function trimmed(
  document: EditorDocument,
  clip: EditorClip,
  { inSec, durationSec = clip.durationSec }: AiCommand<'trim'>,
): EditorClip {
  const asset = findAsset(document, clip.assetId)
  const longest = isTimedAsset(asset) ? durationSec : EDITOR_LIMITS.overlayMaxSec
  // Starts from the shortest clip at the new second, whose end is pulled out below as far as the
  // file goes: from second 3598 of a 3600-second file, 9 seconds become 2.
  const begun =
    isTimedAsset(asset) && inSec !== undefined ? beginningAt(clip, inSec, asset.durationSec) : clip
  const endSec = clip.startSec + Math.min(durationSec, longest)
  const next = trimClipEdge(document, begun, 'end', endSec)
  return {
    ...next,
    reverse: clip.reverse,
    fadeInSec: Math.min(clip.fadeInSec, next.durationSec),
    fadeOutSec: Math.min(clip.fadeOutSec, next.durationSec),
  }
}

/** The shortest clip from this second of its file on. */
function beginningAt(clip: EditorClip, sec: number, sourceSec: number): EditorClip {
  const durationSec = EDITOR_LIMITS.clipMinSec
  const played = durationSec * clip.speed
  // Leaves room for the shortest clip before the end of the file; a file without that room begins
  // at 0.
  const inSec = clamp(sec, 0, Math.max(0, sourceSec - played))
  // Reverse is left off until the end has been pulled, because the end of a reversed clip moves
  // `inSec` instead of `outSec`.
  return { ...clip, reverse: undefined, inSec, outSec: inSec + played, durationSec }
}
