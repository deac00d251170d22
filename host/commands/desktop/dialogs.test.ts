/*
 * Runs openDialog against a fake desktop and a real store file in a temporary folder. The helper
 * seeds the file, records the options that reach the desktop, and reads the file back afterwards.
 * So a test can compare what was shown, what was answered and what is remembered.
 */
import { mkdtemp, readFile, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import type { OpenDialogOptions } from '../../../common/dialogs'
import type { Desktop, OpenDialog } from '../../shell/Shell'
import { openDialog } from './dialogs'

/**
 * Only the video entry is usable: reading drops an empty `dir` and a string in place of an entry.
 * Any later write therefore leaves those two out of the file.
 */
const stored = { video: { dir: '/clips', at: 100 }, audio: { dir: '', at: 1 }, other: 'damaged' }

/** Shows one dialog to a user who chooses `chosen`. */
async function dialog(options: OpenDialogOptions, chosen: string[] | null) {
  const appDataDir = await mkdtemp(join(tmpdir(), 'dialog-'))
  onTestFinished(() => rm(appDataDir, { recursive: true }))
  const file = join(appDataDir, 'last-pick-dirs.json')
  await writeFile(file, JSON.stringify(stored))

  let shown: OpenDialog | undefined
  const desktop = {
    openDialog: async (dialog: OpenDialog) => {
      shown = dialog
      return chosen
    },
  } as Partial<Desktop> as Desktop
  const answer = await openDialog(desktop, appDataDir, options)
  return { shown, answer, remembered: JSON.parse(await readFile(file, 'utf8')) }
}

const filters = [{ name: 'Video', extensions: ['mp4'] }]

test('files start where such a file was last taken from, and their folder is remembered', async () => {
  const { shown, answer, remembered } = await dialog({ title: 'Clips', filters }, ['/new/a.mp4'])
  expect(shown).toEqual({
    title: 'Clips',
    directory: false,
    multiple: false,
    filters,
    startFolder: '/clips',
  })
  expect(answer).toBe('/new/a.mp4')
  expect(remembered).toEqual({ video: { dir: '/new', at: expect.any(Number) } })
})

test('a folder dialog neither looks up nor remembers a folder', async () => {
  const { shown, answer, remembered } = await dialog({ title: 'Clips', directory: true, filters }, [
    '/new',
  ])
  expect(shown).toEqual({ title: 'Clips', directory: true, multiple: false })
  expect(answer).toBe('/new')
  // Equal to the seed with its unusable entries, so the file wasn't written again; a write would
  // have dropped them.
  expect(remembered).toEqual(stored)
})

test('the wished start folder wins, and several files are answered as a list', async () => {
  const { shown, answer } = await dialog({ title: 'Clips', multiple: true, defaultPath: '/wish' }, [
    '/a',
    '/b',
  ])
  // The stored /clips would also fit here, since a dialog without filters is about all kinds.
  expect(shown).toMatchObject({ multiple: true, startFolder: '/wish' })
  expect(answer).toEqual(['/a', '/b'])
})

test('a cancelled dialog answers null', async () => {
  const { answer, remembered } = await dialog({ title: 'Clips', multiple: true }, null)
  // Null even with `multiple`, not an empty list.
  expect(answer).toBeNull()
  expect(remembered).toEqual(stored)
})
