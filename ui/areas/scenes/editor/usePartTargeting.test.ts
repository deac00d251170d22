/*
 * Checks where edits are sent and what is shown, for the whole video and for a part edited on its
 * own. A helper renders the hook with fixed parts and collects the patches passed to onEdit,
 * without applying them. Each handler therefore starts from the same edits, whatever was called
 * before.
 */
import { expect, test } from 'vitest'
import {
  buildSceneSegments,
  DEFAULT_SCENE_EDITS,
  type EditToolId,
  type SceneEdits,
} from '../../../../common/scenes/edits'
import { renderHook } from '../../../testing/render'
import { usePartTargeting } from './usePartTargeting'

/**
 * The parts are 0 to 2, 2 to 5 and 5 to 10 seconds. The marks below, 3.5 and 7, lie in the second
 * and third, so the first has no edits of its own.
 */
const segments = buildSceneSegments([2, 5], 0, 10, [])
const edits: SceneEdits = {
  ...DEFAULT_SCENE_EDITS,
  speed: 2,
  overrides: [
    { mark: 3.5, patch: { rotate: 90, volume: 0.5 } },
    { mark: 7, patch: { volume: 0.1 } },
  ],
}

/** The second part is under the playhead. */
async function target(editingIndex: number | null, tool: EditToolId = 'rotate', playing = false) {
  const sent: Partial<SceneEdits>[] = []
  const player = { segments, segmentIndex: 1, playing }
  const onEdit = (patch: Partial<SceneEdits>) => void sent.push(patch)
  const video = { cuts: [], edits }
  const { current } = await renderHook(() =>
    usePartTargeting({ video, player, editingIndex, tool, onEdit }),
  )
  return { ...current, sent }
}

test('an edit goes to the whole video, or to the part that is edited on its own', async () => {
  const whole = await target(null)
  whole.handleEditTarget({ rotate: 180 })
  whole.handleClearTool()
  // Clearing sent nothing: without a chosen part there is no override to take the tool from.
  expect(whole.sent).toEqual([{ rotate: 180 }])

  const part = await target(1)
  part.handleEditTarget({ rotate: 180, trimStart: 1 })
  part.handleClearTool()
  part.handlePromote()
  const other = edits.overrides[1]
  // The trim is left out, as a part cannot have one of its own. Clearing removes only the
  // rotation, the tool in use, and promoting leaves no overrides, not even the volume of the third
  // part.
  expect(part.sent).toEqual([
    { overrides: [other, { mark: 3.5, patch: { rotate: 180, volume: 0.5 } }] },
    { overrides: [other, { mark: 3.5, patch: { volume: 0.5 } }] },
    { rotate: 90, volume: 0.5, overrides: [] },
  ])
})

test.each<[string, Parameters<typeof target>, number]>([
  ['the part under the playhead', [null], 90],
  ['the part that is edited', [0], 0],
  ['each part as it plays', [0, 'rotate', true], 90],
  ['what is being cropped', [null, 'crop', true], 0],
])('the stage shows %s', async (_, how, rotate) => {
  // The second part, under the playhead, is turned by 90; the first part and the whole video are
  // not. The speed belongs to the whole video and shows in every case.
  expect((await target(...how)).stageEdits).toMatchObject({ rotate, speed: 2 })
})

test('dots mark what the part has of its own, else all that is changed', async () => {
  expect(await target(1)).toMatchObject({
    segmentNumber: 2,
    toolDots: ['volume', 'rotate'],
    toolIsOwn: true,
    hasOwnEdits: true,
    clipTools: [[], ['volume', 'rotate'], ['volume']],
  })
  expect(await target(0)).toMatchObject({ toolDots: [], toolIsOwn: false, hasOwnEdits: false })
  // Only the speed is changed for the whole video. Volume and rotation get their dots from the
  // overrides of the parts.
  expect(await target(null)).toMatchObject({
    segmentNumber: null,
    toolDots: ['volume', 'rotate', 'speed'],
    toolIsOwn: false,
  })
})
