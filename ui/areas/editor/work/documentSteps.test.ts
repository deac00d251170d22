/*
 * Tests the steps back and forward on a small document of two clips, without any view. `open`
 * makes a fresh document and its steps for each test, so nothing is carried from one to the next.
 * Changes go in through `edit` and `slide`, and the tests read the atoms to see what each undo
 * brings back.
 */
import { createAtom } from '@xstate/store-react'
import { expect, test } from 'vitest'
import type { EditorClip } from '../../../../common/editor'
import { removeAsset } from '../document/assetClips'
import { deleteClips } from '../document/clipList'
import { changeClip, libraryOf, select } from '../document/editorDocument'
import { duplicateClips } from '../document/filmRow'
import { SAMPLE_ASSETS, sampleClip, sampleDocument } from '../gallery/sampleDocument'
import { makeDocumentSteps } from './documentSteps'

const withVolume = (volume: number) => (clip: EditorClip) => ({ ...clip, volume })

function open() {
  const document = createAtom(
    sampleDocument([sampleClip('one', 0, 2), sampleClip('two', 2, 2)], {
      selectedClipIds: ['two'],
    }),
  )
  const steps = makeDocumentSteps(document)
  return {
    document,
    ...steps,
    // Both clips begin with a volume of 1, so sliding to 1 is the same as not having moved.
    slide: (volume: number) => steps.editLive('volume', changeClip, 'one', withVolume(volume)),
    volume: () => document.get().clips[0]?.volume,
    count: () => document.get().clips.length,
  }
}

// The 40 changes end at 0.4, and one undo leads past all of them to 1.
test('a gesture is one step back, however many changes it has', () => {
  const { slide, endGesture, undo, redo, canUndo, volume } = open()
  for (let step = 1; step <= 40; step++) slide(step / 100)
  expect(canUndo.get()).toBe(true)
  endGesture('volume')
  undo()
  expect([volume(), canUndo.get()]).toEqual([1, false])
  redo()
  expect(volume()).toBe(0.4)
})

// The gesture is recorded with its first change, at 0.5. As it ends where it began, that record is
// forgotten, and the duplicate that was undone before can still be redone.
test('a gesture that comes to nothing leaves the steps as they were', () => {
  const { slide, endGesture, edit, undo, canUndo, canRedo } = open()
  edit(duplicateClips, ['one'])
  undo()
  slide(0.5)
  slide(1)
  endGesture('volume')
  expect([canUndo.get(), canRedo.get()]).toEqual([false, true])
})

test('another change ends a gesture, and its release adds nothing', () => {
  const { slide, endGesture, edit, undo, volume, count } = open()
  slide(0.5)
  edit(duplicateClips, ['two'])
  // No gesture is open any more, so this release is ignored.
  endGesture('volume')
  undo()
  expect([volume(), count()]).toEqual([0.5, 2])
  undo()
  expect(volume()).toBe(1)

  slide(0.2)
  // The undo ends the gesture at 0.2 and goes back to 1. The next slide then opens a new gesture
  // under the same name, which begins at 1 and is a step of its own.
  undo() // while the slider is still held
  slide(0.3)
  endGesture('volume')
  undo()
  expect(volume()).toBe(1)
})

// The selection is no part of a snapshot, and the clip with its volume set to 1 is a new object
// with the same content, which counts as no change.
test('selecting is no step, nor is a change that changes nothing', () => {
  const { document, edit, canUndo } = open()
  edit(select, ['one'])
  edit(changeClip, 'one', withVolume(1))
  expect(canUndo.get()).toBe(false)
  expect(document.get().selectedClipIds).toEqual(['one'])
})

test('what is gone is not selected, and is not selected again when it is back', () => {
  const { document, edit, undo } = open()
  edit(deleteClips, ['two'])
  expect(document.get().selectedClipIds).toEqual([])
  // The snapshot brings back the clips but not the selection.
  undo()
  expect(document.get().clips).toHaveLength(2)
})

test('a removed file comes back with its clips, as it is by then; an import is no step', () => {
  const { document, edit, undo } = open()
  edit(removeAsset, 'film')
  expect([libraryOf(document.get()).length, document.get().clips]).toEqual([2, []])
  // The assets are not in the snapshots either: the undo restores the clips and takes back the
  // removal, but leaves the new paths and the import.
  const moved = SAMPLE_ASSETS.map((asset) => ({ ...asset, filePath: `/shop/${asset.name}` }))
  const imported = { ...moved[0], id: 'imported' } as (typeof moved)[0]
  document.set((all) => ({ ...all, assets: [...moved, imported] }))
  undo()
  expect(libraryOf(document.get())).toEqual([...moved, imported])
  expect(document.get().clips).toHaveLength(2)
})

// The 60 duplicates make 62 clips. Only 50 steps are kept, so the last ten undos do nothing, and
// 12 clips remain.
test('fifty steps can be taken back', () => {
  const { edit, undo, count } = open()
  for (let step = 0; step < 60; step++) edit(duplicateClips, ['one'])
  for (let step = 0; step < 60; step++) undo()
  expect(count()).toBe(12)
})
