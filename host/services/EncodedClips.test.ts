/*
 * Keeps clips in a temporary folder, where a clip is a text file with one letter for each second.
 * So its length can be checked by counting, and damage is easy to make. `start` gives a `make`
 * that notes in `made` what was really encoded; a clip that was kept leaves no note there.
 */
import { mkdtemp, readdir, readFile, rm, truncate, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { Effect, ManagedRuntime } from 'effect'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { tryIo } from '../lib/tryIo'
import { EncodedClips } from './EncodedClips'

let dir: string
let made: string[]
/** What a source is each time it is looked at; at the end, and without an entry, it is as ever. */
let versions: Record<string, string[]>
beforeEach(async () => {
  dir = await mkdtemp(join(tmpdir(), 'encoded-clips-'))
  made = []
  versions = {}
})
// The last of the tests moves the clock, which has to go back before the next one starts.
afterEach(() => {
  vi.useRealTimers()
  return rm(dir, { recursive: true, maxRetries: 10 })
})

/** Makes clips of a letter for each second; shorter ones count as damaged. */
function start(mostBytes?: number) {
  const runtime = ManagedRuntime.make(EncodedClips.layer(dir, mostBytes))
  const clips = runtime.runSync(EncodedClips)
  const make = (recipe: string, name: string, secs = 10) => {
    const output = join(dir, name)
    const encode = tryIo(() => writeFile(output, recipe.repeat(secs)))
    const check = (secs: number) =>
      tryIo(() => readFile(output, 'utf8')).pipe(
        Effect.filterOrFail((text) => text.length === secs),
      )
    const note = Effect.sync(() => made.push(recipe))
    // `makeOnce` asks for the source before it encodes and again afterwards, so one call may take
    // two entries from the list.
    const source = Effect.sync(() => versions[recipe]?.shift() ?? recipe)
    return runtime.runPromise(
      clips.makeOnce(source, secs, output, Effect.andThen(note, encode), check),
    )
  }
  return { make, trim: () => runtime.runPromise(clips.trim) }
}

test('a clip that is wanted in two places at once is made once', async () => {
  const { make } = start()
  const clips = await Promise.all([make('a', 'opening'), make('a', 'ending')])
  expect(clips).toEqual([
    { result: 'aaaaaaaaaa', wasKept: false },
    { result: 'aaaaaaaaaa', wasKept: true },
  ])
  expect(made).toEqual(['a'])
})

test('a longer clip serves where a shorter one is wanted', async () => {
  const { make } = start()
  await make('a', 'short', 4)
  // The kept 4 seconds are too few for 6, so the clip is made anew and takes the place of the
  // short one.
  expect(await make('a', 'long', 6)).toEqual({ result: 'aaaaaa', wasKept: false })
  expect(await make('a', 'short again', 4)).toEqual({ result: 'aaaaaa', wasKept: true })
})

test('a kept clip that was damaged is made anew', async () => {
  const { make } = start()
  await make('a', 'first', 12)
  const [kept = ''] = await readdir(join(dir, 'clips'))
  // Growing the file again fills it with zeros: it has its 12 characters as before, and only the
  // digest tells the difference.
  await truncate(join(dir, 'clips', kept), 6)
  await truncate(join(dir, 'clips', kept), 12) // as a power cut may leave it
  expect(await make('a', 'second')).toMatchObject({ wasKept: false })
  expect(await make('a', 'third')).toMatchObject({ wasKept: true })
})

test('a clip is not kept when its source was replaced before it was read', async () => {
  const { make } = start()
  versions.a = ['a', 'replaced']
  await make('a', 'first')
  expect(await make('a', 'second')).toMatchObject({ wasKept: false })
})

test('the clips that were used last stay, as far as there is room', async () => {
  const { make, trim } = start(25)
  const now = Date.now()
  for (const [minute, recipe] of ['a', 'b', 'c', 'b', 'a', 'c'].entries()) {
    vi.setSystemTime(now + minute * 60_000) // the clock of the file system goes in steps
    await make(recipe, `${minute}`)
  }
  // Each clip has 10 bytes, and they were last used in the order b, a, c. Of 25 bytes, c and a
  // leave 5, which is too little for b.
  await trim()
  for (const recipe of ['a', 'c', 'b']) await make(recipe, `later ${recipe}`)
  expect(made).toEqual(['a', 'b', 'c', 'b'])
})
