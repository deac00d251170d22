/*
 * Draws a frame around each selected clip that is seen now, while the player is paused. The clips
 * come from useSeenClips, the selection from the document, and clipBox with placeOf turns each
 * clip into a position over the canvas.
 */
import { useAtom } from '@xstate/store-react'
import { useWork } from '../../../project/work'
import { useFontLoads } from '../../../timeline/text/useFontLoads'
import { usePlayerTime } from '../../../timeline/usePlayerTime'
import { editorWork } from '../work/editorWork'
import { clipBox, placeOf } from './clipBox'
import { useSeenClips } from './useSeenClips'

/** Shows which clips of those that are seen are selected. */
export function SelectedOutline() {
  const { document, clock } = useWork(editorWork)
  const all = useAtom(document)
  const seen = useSeenClips()
  useFontLoads()
  const isPaused = usePlayerTime(clock.ref, () => clock.paused)
  // Nothing is outlined during play. The check stands after the hooks, which must run on each
  // render.
  if (!isPaused) return null
  return (
    <div aria-hidden className="pointer-events-none absolute inset-0 *:absolute">
      {seen
        .filter(({ id }) => all.selectedClipIds.includes(id))
        .map((clip) => (
          <div
            key={clip.id}
            className="outline-2 outline-primary -outline-offset-1"
            style={placeOf(clipBox(all, clip))}
          />
        ))}
    </div>
  )
}
