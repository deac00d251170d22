/*
 * Checks which clips are selected after one of several selected clips is pressed or dragged. Two
 * texts are put into a real editor work, the lanes are rendered over it, and pointer events play
 * the gesture from press to release. A press alone narrows the selection to that clip, while a
 * drag in time or to another lane keeps them all.
 */
import { act, useRef } from 'react'
import { expect, onTestFinished, test, vi } from 'vitest'
import '../../../gallery/fakeHost'
import { OpenProjectContext } from '../../../project/activeProject'
import { keepWorking, startWork, workIn } from '../../../project/work'
import { render } from '../../../testing/render'
import { addText } from '../document/overlays'
import { sampleDocument } from '../gallery/sampleDocument'
import { type EditorWork, editorWork } from '../work/editorWork'
import { ClipLanes } from './ClipLanes'

const PROJECT = { id: 'p1', dir: '/shop' }
/**
 * The height of a lane, used for the layout, for `trackAt` and for the drag by one lane, so the
 * three agree.
 */
const LANE_PX = 100
/**
 * The inner call adds a text at 0 s, the outer one another at 5 s.
 */
const texts = addText(addText(sampleDocument([], { assets: [] }), 0), 5)
const ids = texts.clips.map(({ id }) => id)

function Lanes() {
  const boxRef = useRef<HTMLDivElement>(null)
  // A `y` of 50 gives track 0 and 150 gives track 1; outside the tracks it is undefined.
  const trackAt = (y: number) => texts.tracks[Math.floor(y / LANE_PX)]?.id
  // At 100 px per second, the drag by 200 px is one of 2 seconds.
  const places = { boxRef, duration: 10, pxPerSecond: 100, trackAt }
  return (
    <div ref={boxRef}>
      <ClipLanes places={places} laneHeight={LANE_PX} targetId={undefined} onHold={() => {}} />
    </div>
  )
}

test.each([
  ['only pressed', 0, 0, ids.slice(1)],
  ['dragged to another time', 200, 0, ids],
  ['dragged to another lane', 0, LANE_PX, ids],
])('what is selected once one of several clips is %s', async (_, x, y, selected) => {
  // Every element reports this one box: 10 s at 100 px each, and two lanes high.
  const size = new DOMRect(0, 0, 1000, 2 * LANE_PX)
  vi.spyOn(HTMLElement.prototype, 'getBoundingClientRect').mockReturnValue(size)
  onTestFinished(keepWorking(await startWork([editorWork], PROJECT), () => {}))
  const { actions, document } = workIn(PROJECT.dir, editorWork) as EditorWork
  // Both clips are selected before the press, or there would be nothing to narrow down.
  actions.edit(() => ({ ...texts, selectedClipIds: ids }))
  const page = await render(
    <OpenProjectContext value={PROJECT}>
      <Lanes />
    </OpenProjectContext>,
  )
  const lanes = page.querySelector('[data-slot=timeline-lanes]') as HTMLElement
  // Dispatched events have no active pointer behind them, and a real capture would throw for an
  // unknown one.
  lanes.setPointerCapture = () => {}
  lanes.hasPointerCapture = () => true
  const point = (type: string, clientX: number, clientY: number, target: Element | null = lanes) =>
    act(async () => {
      target?.dispatchEvent(new PointerEvent(type, { bubbles: true, clientX, clientY }))
    })
  // The clip that was selected last is always drawn.
  await point('pointerdown', 50, 50, page.querySelector(`[data-clip="${ids[1]}"]`))
  // For the plain press, x and y are 0, so this move goes nowhere and must not count as a drag.
  await point('pointermove', 50 + x, 50 + y)
  await point('lostpointercapture', 50 + x, 50 + y)
  expect(document.get().selectedClipIds).toEqual(selected)
})
