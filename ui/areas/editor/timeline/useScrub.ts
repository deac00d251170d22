import type { MouseEvent } from 'react'
import { useWork } from '../../../project/work'
import { useScrubDrag } from '../../../timeline/useTimelineDrag'
import { videoEndSec } from '../document/shownClips'
import { editorWork } from '../work/editorWork'
import type { TimelinePlaces } from './timelinePlaces'
import { playhead } from './timelineStop'

/** Leads to a time of the video, or to its end where that comes first. */
export function useSeek() {
  const { document, clock } = useWork(editorWork)
  return (sec: number) => clock.seek(Math.min(sec, videoEndSec(document.get())))
}

/** Dragging this leads the video along, and the arrow keys then lead it on. */
export const useScrub = ({ boxRef, duration }: TimelinePlaces) => ({
  ...useScrubDrag(useSeek(), boxRef, duration),
  onMouseDown(event: MouseEvent) {
    event.preventDefault() // else the focus leaves the playhead again
    playhead()?.focus({ preventScroll: true })
  },
})
