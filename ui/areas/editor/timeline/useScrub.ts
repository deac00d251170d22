import { useWork } from '../../../project/work'
import { useScrubDrag } from '../../../timeline/useTimelineDrag'
import { videoEndSec } from '../document/shownClips'
import { editorWork } from '../work/editorWork'
import type { TimelinePlaces } from './timelinePlaces'

/** Leads the video along, as far as it goes. */
export function useScrub({ boxRef, duration }: TimelinePlaces) {
  const { document, clock } = useWork(editorWork)
  const seek = (sec: number) => clock.seek(Math.min(sec, videoEndSec(document.get())))
  return useScrubDrag(seek, boxRef, duration)
}
