import { useRef } from 'react'
import { useWork } from '../../../project/work'
import { select } from '../document/editorDocument'
import { editorWork } from '../work/editorWork'
import type { TimelinePlaces } from './timelinePlaces'
import { useScrub } from './useScrub'

/** A drag that is as short was meant as a press. */
const STILL_PX = 3

/** Lies behind the clips. A press there leads the video to that time, and selects nothing any more. */
export function EmptySpace({ places }: { places: TimelinePlaces }) {
  const { actions } = useWork(editorWork)
  const { onPointerDown, ...scrub } = useScrub(places)
  const pressedAt = useRef(0)
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: for the pointer alone
    <div
      className="absolute inset-0 touch-none"
      {...scrub}
      onPointerDown={(event) => {
        pressedAt.current = event.clientX
        onPointerDown(event)
      }}
      onClick={({ clientX }) => {
        if (Math.abs(clientX - pressedAt.current) < STILL_PX) actions.edit(select, [])
      }}
    />
  )
}
