/*
 * Checks how `moveFile` replaces a file that is open elsewhere, with a descriptor of the test's
 * own as the other program. Only Windows refuses such a rename; on other systems the first attempt
 * succeeds.
 */
import { closeSync, openSync } from 'node:fs'
import { mkdtemp, readFile, rename, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { IoError } from './errors'
import { moveFile } from './files'

let folder: string
let file: string
let newer: string
beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'files-'))
  file = join(folder, 'file')
  newer = join(folder, 'newer')
  await writeFile(file, 'old')
  await writeFile(newer, 'new')
})
afterEach(() => rm(folder, { recursive: true }))

/** Other programs than Node.js seldom let a file be renamed that they have open. */
const UV_FS_O_EXLOCK = 0x10000000
const openElsewhere = () => openSync(file, process.platform === 'win32' ? UV_FS_O_EXLOCK : 'r')

test('a file is replaced as soon as another program lets go of it', async () => {
  const opened = openElsewhere()
  let letGo = () => closeSync(opened)
  await moveFile(newer, file, (from, to) =>
    rename(from, to).finally(() => {
      // The file is let go after the first attempt, so on Windows the second one succeeds. Closing
      // the descriptor again then would fail, hence the empty function.
      letGo()
      letGo = () => {}
    }),
  )
  expect(await readFile(file, 'utf8')).toBe('new')
})

test.runIf(process.platform === 'win32')('names the file that stays open elsewhere', async () => {
  const opened = openElsewhere()
  // The pauses double from 10 to 2560 ms, about five seconds in all, before the tenth failure is
  // thrown.
  const cause = await moveFile(newer, file).catch((error) => error)
  closeSync(opened)
  // The file named is the one to be replaced, not `newer`, which nobody has open.
  const message = `another program has this file open: ${file}`
  expect(new IoError({ cause })).toMatchObject({ message, problem: 'FILE_IN_USE' })
  expect(await readFile(file, 'utf8')).toBe('old')
})
