import type { RefObject } from 'react'
import { useWork } from '../../../project/work'
import { useScrubDrag } from '../../../timeline/useTimelineDrag'
import { videoEndSec } from '../document/shownClips'
import { editorWork } from '../work/editorWork'

/** Leads the video along, as far as it goes. */
export function useScrub(boxRef: RefObject<HTMLElement | null>, duration: number) {
  const { document, clock } = useWork(editorWork)
  const seek = (sec: number) => clock.seek(Math.min(sec, videoEndSec(document.get())))
  return useScrubDrag(seek, boxRef, duration)
}
