/*
 * Checks how outputs get names that stay with their source, against a fake host that consists of
 * two variables: what the folder lists and the saved draft. Loading reads both, and `keep` writes
 * only the draft, so a test changes `present` itself to play that files were written or deleted.
 * Loading again stands for a later visit to the project.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { isReplacedBy, latestOutputs, loadOutputNames } from './outputNames'

/** What is in the folder of the project, and the draft that says whose it is. */
let present: string[]
let draft: string | null
beforeEach(() => {
  present = []
  draft = null
  vi.stubGlobal('api', {
    fs: { readdir: async () => present },
    path: { join: (...parts: string[]) => parts.join('/') },
    // Whichever draft is asked for, the answer is the same text. A test with two folders therefore
    // loads both before it keeps a name, or one would read the names of the other.
    async invoke(channel: string, { text }: { text: string }) {
      if (channel === 'draft:save') draft = text
      return draft
    },
  })
})

const load = (known?: { name: string; source: string }[]) =>
  loadOutputNames('/p', 'edited-videos', known)

/** As a list of videos does that is exported and cleared again. */
async function exportAll(...sources: string[]) {
  // Loaded anew for each export, so names can come back only through the draft or the folder.
  const names = await load()
  const taken: string[] = []
  // All names are chosen before the first is kept, so only `taken` stops two sources called "clip"
  // from getting the same one.
  for (const source of sources) taken.push(names.nameFor(source, { taken }))
  for (const [index, name] of taken.entries()) names.keep(sources[index] ?? '', name)
  present = [...new Set([...present, ...taken])]
  return taken
}

test('a file gets its own name again, and never that of another one', async () => {
  expect(await exportAll('/a/clip.mp4', '/b/clip.mov')).toEqual(['clip', 'clip (2)'])
  // Case doesn't count: "Clip" meets "clip" and "clip (2)", and gets (3).
  expect(await exportAll('/c/Clip.mp4')).toEqual(['Clip (3)'])
  expect(await exportAll('/b/clip.mov', '/a/clip.mp4')).toEqual(['clip (2)', 'clip'])
  // The draft still knows three names by now, so the next free one is "clip (4)" even though the
  // folder looks empty.
  present = [] // as when the folder can't be read
  expect(await exportAll('/d/clip.mp4')).toEqual(['clip (4)'])
})

// Only the last extension is cut off, a leading dot doesn't start one, and "aux" gets a prefix
// because Windows reserves that name for a device.
test.each([
  ['C:\\clips\\Áo dài.v2.mp4', 'Áo dài.v2'],
  ['/clips/.hidden', '.hidden'],
  ['/clips/aux.mp4', '_aux'],
])('%s is made into %s', async (source, name) => {
  expect((await load()).nameFor(source)).toBe(name)
})

test('what nobody knows is left alone, also under a name that only some disks tell apart', async () => {
  // The first name spells its accent as a separate character and the second differs in case, yet
  // both count as used. Neither has a known source, so they are avoided and (3) is next.
  present = ['A\u0301o', 'áo (2)']
  expect((await load()).nameFor('/a/Áo.mp4')).toBe('Áo (3)')
})

test('names from before this was remembered count where there is something', async () => {
  present = ['clip']
  const source = '/a/clip.mp4'
  // "clip" is in the folder and is remembered for its source. "other" isn't there, so it is
  // dropped, and the name stays free for `/b/other.mp4` below.
  await load([
    { name: 'clip', source },
    { name: 'other', source: '/a/other.mp4' },
  ])
  const names = await load()
  expect(names.nameFor(source)).toBe('clip')
  expect(names.nameFor('/b/clip.mp4')).toBe('clip (2)')
  expect(names.nameFor('/b/other.mp4')).toBe('other')
})

test('a file may have one output of each format', async () => {
  const names = await loadOutputNames('/p', 'title-card')
  // Keeps each name at once, so that the next call has to respect it. The .mp4 of `/b/CLIP.mov`
  // can't reuse its .mov, and meets the .mp4 of the other clip, hence the (2).
  const nameFor = (source: string, extension: string) => {
    const name = names.nameFor(source, { ending: '-title-card', extension })
    names.keep(source, name)
    return name
  }
  expect(nameFor('/a/clip.mp4', '.mp4')).toBe('clip-title-card.mp4')
  expect(nameFor('/b/CLIP.mov', '.mov')).toBe('CLIP-title-card.mov')
  expect(nameFor('/b/CLIP.mov', '.mp4')).toBe('CLIP-title-card (2).mp4')
  expect(nameFor('/a/clip.mp4', '.mp4')).toBe('clip-title-card.mp4')
})

test('the latest of several is made anew, and what was deleted only where nothing else is left', async () => {
  const source = '/a/clip.mp4'
  const names = await loadOutputNames('/p', 'title-card')
  // Gives "clip", "clip (2)" and "clip (3)": the first call finds nothing to replace, and `isNew`
  // asks for a free name each time.
  for (const isNew of [false, true, true]) names.keep(source, names.nameFor(source, { isNew }))
  expect(names.nameFor(source)).toBe('clip (3)')
  present = ['clip', 'clip (2)']
  await names.lookAgain()
  expect(names.nameFor(source)).toBe('clip (2)')
  expect((await loadOutputNames('/p', 'title-card')).nameFor(source)).toBe('clip (2)')
  // Nothing is left of the three, so the name goes back to the first one that was kept.
  present = []
  await names.lookAgain()
  expect(names.nameFor(source)).toBe('clip')
})

test('of what was made twice of a source, the latest goes on', async () => {
  const clips = await loadOutputNames('/p', 'edited-videos')
  const titles = await loadOutputNames('/p', 'title-card')
  for (const name of ['clip', 'clip (2)']) clips.keep('/a/clip.mp4', name)
  // The first letter picks the source, so both names with "a" share one. `a.mp4` is kept last and
  // is the latest in spite of its lower number: the order of keeping decides.
  for (const name of ['b.mp4', 'a (2).mp4', 'a.mp4']) titles.keep(`/a/${name[0]}.mp4`, name)
  const made = (paths: string[]) => latestOutputs('/p', paths)
  const earlier = ['/p/edited-videos/clip/1.mp4', '/p/edited-videos/clip/2.mp4']
  expect(made(earlier)).toEqual(earlier) // the others were deleted
  expect(made([...earlier, '/p/edited-videos/clip (2)/1.mp4', '/else.mp4'])).toEqual([
    '/p/edited-videos/clip (2)/1.mp4',
    '/else.mp4',
  ])
  const titled = ['a', 'a (2)', 'b'].map((name) => `/p/title-card/${name}.mp4`)
  expect(made(titled)).toEqual([titled[0], titled[2]])
})

// A folder covers the files inside it, but not a neighbour whose name merely starts the same, such
// as "clip (2)" beside "clip".
test.each([
  ['/p/title-card/clip.mp4', '/p/title-card/Clip.MP4', true], // which Windows takes for the same
  ['/p/edited-videos/clip', '/p/edited-videos/CLIP/1.mp4', true],
  ['/p/edited-videos/clip', '/p/edited-videos/clip (2)/1.mp4', false],
])('whether %s replaces %s: %s', (output, file, isReplaced) => {
  expect(isReplacedBy(output, file)).toBe(isReplaced)
})

test('what is the source of another output by now is not replaced, and its place is found again', async () => {
  const names = await loadOutputNames('/p', 'title-card')
  const nameFor = (...taken: string[]) => {
    const name = names.nameFor('/a/clip.mp4', { taken, extension: '.mp4' })
    names.keep('/a/clip.mp4', name)
    return name
  }
  expect(nameFor()).toBe('clip.mp4')
  // The source's own `clip.mp4` is taken now, so it gets a second name. The same call again finds
  // that name instead of moving on to (3).
  expect(nameFor('Clip.mp4')).toBe('clip (2).mp4')
  expect(nameFor('Clip.mp4')).toBe('clip (2).mp4')
})
