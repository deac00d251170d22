/*
 * Draws the header and the lane of one track that is saved as hidden, once as a visual and once as
 * an audio track. The titles of the header's buttons and the `data-hidden` mark on the lane are
 * then checked together, so both must treat the flag alike.
 */
import { expect, onTestFinished, test } from 'vitest'
import '../../../gallery/fakeHost'
import { OpenProjectContext } from '../../../project/activeProject'
import { keepWorking, startWork } from '../../../project/work'
import { render } from '../../../testing/render'
import { createTrack } from '../document/tracks'
import { editorWork } from '../work/editorWork'
import { TimelineLane } from './TimelineLane'
import { TrackHeader } from './TrackHeader'

const PROJECT = { id: 'p1', dir: '/shop' }

test.each([
  { kind: 'visual', labels: ['Hiện', 'Khoá', 'Tắt tiếng', 'Tuỳ chọn khác'], isHidden: true },
  { kind: 'audio', labels: ['Khoá', 'Tắt tiếng', 'Tuỳ chọn khác'], isHidden: false },
] as const)('a sound is never hidden, even where it was saved so: $kind', async (lane) => {
  onTestFinished(keepWorking(await startWork([editorWork], PROJECT), () => {}))
  // Set by hand, as the header of an audio track has no button for this flag.
  const track = { ...createTrack(lane.kind, 1), hidden: true }
  const usual = { track, height: 56 }
  const drawn = await render(
    <OpenProjectContext value={PROJECT}>
      <TrackHeader {...usual} isFirst isLast />
      <TimelineLane {...usual} duration={30} draggedId={null} isTarget={false} tabClipId={null} />
    </OpenProjectContext>,
  )
  // The order counts too, and the visual track's first title offers to show it, as it is hidden.
  expect([...drawn.querySelectorAll('button')].map(({ title }) => title)).toEqual(lane.labels)
  expect(drawn.querySelector('[data-hidden]') !== null).toBe(lane.isHidden)
})
