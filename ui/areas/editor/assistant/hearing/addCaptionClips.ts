/*
 * Turns the transcript of one clip into text clips on a lane of their own. The segments come in
 * seconds of the source file, mapSegmentsToTimeline moves them to the timeline, and each resulting
 * line becomes one overlay clip. The document that is passed in is not changed: a new one comes
 * back, or the same one if there is nothing to write.
 */
import type { TransitionKind } from '../../../../../common/editor/animations'
import type { CaptionSegment } from '../../../../../common/speech'
import { capitalizeFirstVi } from '../../../../timeline/text/capitalizeFirstVi'
import { withNewClips } from '../../document/clipList'
import { type EditorDocument, findClip } from '../../document/editorDocument'
import { makeOverlayClip } from '../../document/overlays'
import { nextTrack } from '../../document/tracks'
import { captionText } from '../captionText'
import { mapSegmentsToTimeline } from './mapSegmentsToTimeline'

const CAPTION_ENTRANCE_SEC = 0.18
const SPOKEN_COLOUR = '#ffe14d'

export interface Captions {
  clipId: string
  segments: CaptionSegment[]
  /** Each word lights up while it is said. */
  karaoke: boolean
  /** How a line enters. */
  anim: TransitionKind | null
}

/** Writes what is said in a clip on a new lane above all others. */
export function addCaptionClips(
  document: EditorDocument,
  { clipId, segments, karaoke, anim }: Captions,
): EditorDocument {
  const clip = findClip(document, clipId)
  const lines = clip ? mapSegmentsToTimeline(clip, segments) : []
  // A clip that is gone and a clip in which nothing is said both end here, before a lane is made,
  // so no empty lane is left behind.
  if (lines.length === 0) return document
  const track = nextTrack(document.tracks, 'visual')
  // The span holds the start and duration on the timeline. The word times already count from the
  // start of the line, so they go into the karaoke as they are.
  const captions = lines.map(({ text, words, ...span }) => {
    const { text: spec, offsetY } = captionText(capitalizeFirstVi(text))
    return makeOverlayClip(
      {
        ...span,
        trackId: track.id,
        text: spec,
        ...(karaoke && words && { karaoke: { words, color: SPOKEN_COLOUR } }),
        ...(anim && { transition: { kind: anim, durationSec: CAPTION_ENTRANCE_SEC } }),
      },
      offsetY,
    )
  })
  // The new lane goes first in the list, and it is added together with the clips that refer to its
  // id.
  return withNewClips({ ...document, tracks: [track, ...document.tracks] }, captions)
}
