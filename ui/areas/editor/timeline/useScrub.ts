import { useWork } from '../../../project/work'
import { useScrubDrag } from '../../../timeline/useTimelineDrag'
import { videoEndSec } from '../document/shownClips'
import { editorWork } from '../work/editorWork'
import type { TimelinePlaces } from './timelinePlaces'

/** Leads to a time of the video, or to its end where that comes first. */
export function useSeek() {
  const { document, clock } = useWork(editorWork)
  return (sec: number) => clock.seek(Math.min(sec, videoEndSec(document.get())))
}

/** Dragging this leads the video along. */
export const useScrub = ({ boxRef, duration }: TimelinePlaces) =>
  useScrubDrag(useSeek(), boxRef, duration)
