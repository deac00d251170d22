/*
 * Covers the parts of the folder store that need no file: extensions to kinds, the choice of a
 * start folder, and the entry for a pick.
 */
import { expect, test } from 'vitest'
import { dirToOpen, kindsOfFilters, withPicked } from './lastPickDirs'

// A leading dot and capitals make no difference, and kinds come in the order of their first
// extension. A '*' or an empty list means all kinds.
test.each([
  { extensions: ['mp4', 'mov'], kinds: ['video'] },
  { extensions: ['.MP3', 'txt', 'wav', 'mkv'], kinds: ['audio', 'other', 'video'] },
  { extensions: ['mp4', '*'], kinds: ['video', 'image', 'audio', 'other'] },
  { extensions: [], kinds: ['video', 'image', 'audio', 'other'] },
])('a dialog for $extensions is about $kinds', ({ extensions, kinds }) => {
  expect(kindsOfFilters([{ name: 'Media', extensions }])).toEqual(kinds)
})

test('starts in the folder of the latest pick among the kinds', () => {
  const dirs = {
    video: { dir: '/clips', at: 100 },
    audio: { dir: '/songs', at: 200 },
    image: { dir: '/art', at: 200 },
  }
  expect(dirToOpen(dirs, ['video', 'audio'])).toBe('/songs')
  // Both were picked at 200, so the kind that is named first wins.
  expect(dirToOpen(dirs, ['image', 'audio'])).toBe('/art')
  expect(dirToOpen(dirs, ['other'])).toBeUndefined()
})

test.each([
  ['/a/CLIP.MOV', 'video'],
  ['/a/notes.txt', 'other'],
  ['/a/README', 'other'],
])('%s is remembered under %s', (file, kind) => {
  expect(withPicked({}, file, 5)).toEqual({ [kind]: { dir: '/a', at: 5 } })
})
