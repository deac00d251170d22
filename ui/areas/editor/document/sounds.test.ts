/*
 * Checks on which lanes and at what times added sounds land, and how endMusic cuts a song. Each
 * test folds asset ids through addAssetClip onto one film of 8 seconds, so their order matters,
 * and slice(1) leaves out the film's row.
 */
import { expect, test } from 'vitest'
import { SAMPLE_ASSETS, sampleClip, sampleDocument } from '../gallery/sampleDocument'
import { addAssetClip, removeAsset } from './assetClips'
import type { EditorAsset, EditorDocument } from './editorDocument'
import { endMusic } from './sounds'

const voice = (id: string): EditorAsset => ({
  id,
  name: id,
  kind: 'audio',
  filePath: `/shop/voices/voice_${id}.wav`,
  durationSec: 5,
  width: 0,
  height: 0,
})
/**
 * This path doesn't match what isVoice looks for, and 5 seconds is no song's length, so it counts
 * as a recording.
 */
const recording = { ...voice('mine'), filePath: '/phone/mine.m4a' }
const assets = [...SAMPLE_ASSETS, voice('one'), voice('two'), recording]
/**
 * The second value is the lane's index from the top.
 */
const placesOf = ({ clips, tracks }: EditorDocument) =>
  clips.map(({ assetId, trackId, startSec, durationSec, fadeOutSec }) => [
    assetId,
    tracks.findIndex(({ id }) => id === trackId),
    ...[startSec, durationSec, fadeOutSec],
  ])

test('music plays while somebody speaks, and ends softly with the pictures or the last word', () => {
  const start = sampleDocument([sampleClip('film', 0, 8)], { assets })
  const full = ['one', 'song', 'two'].reduce((all, id) => addAssetClip(all, id), start)
  expect(placesOf(full).slice(1)).toEqual([
    ['one', 1, 0, 5, 0],
    ['song', 2, 0, 180, 0],
    ['two', 1, 5, 5, 0],
  ])
  // The second voice ends at 5 + 5 = 10, after the film's 8, so 10 is the song's end.
  const ended = endMusic(full)
  expect(placesOf(ended).slice(1)).toEqual([
    ['one', 1, 0, 5, 0],
    ['song', 2, 0, 10, 1.5],
    ['two', 1, 5, 5, 0],
  ])

  // Starts from the uncut song again; the voice left ends at 5, so the film's 8 decides.
  const shorter = endMusic(removeAsset(full, 'two'))
  expect(placesOf(shorter).slice(1)).toEqual([
    ['one', 1, 0, 5, 0],
    ['song', 2, 0, 8, 1.5],
  ])
})

test('what the user has recorded is heard with the pictures, and not after a song', () => {
  const start = sampleDocument([sampleClip('film', 0, 8)], { assets })
  const full = ['song', 'mine', 'mine'].reduce((all, id) => addAssetClip(all, id), start)
  expect(placesOf(full).slice(1)).toEqual([
    ['song', 1, 0, 180, 0],
    ['mine', 2, 0, 5, 0],
    ['mine', 2, 5, 5, 0],
  ])
})
