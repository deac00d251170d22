/*
 * Checks that `lookWhereItWasInstalled` adds the folders in which winget leaves FFmpeg behind the
 * earlier PATH. A temporary folder stands for LOCALAPPDATA, and the platform is mocked.
 */
import { mkdir, mkdtemp, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { delimiter, dirname, join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { lookWhereItWasInstalled } from './setUp.mjs'

test('FFmpeg is found in the terminal in which winget has just installed it', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'quorvane-winget-'))
  onTestFinished(() => rm(folder, { recursive: true }))
  const winget = join(folder, 'Microsoft/WinGet')
  const unlinked = join(winget, 'Packages/Gyan.FFmpeg_Source/ffmpeg-8.0-full_build/bin/ffmpeg.exe')
  await mkdir(dirname(unlinked), { recursive: true })
  await writeFile(unlinked, '')

  vi.spyOn(process, 'platform', 'get').mockReturnValue('win32')
  vi.stubEnv('LOCALAPPDATA', folder)
  vi.stubEnv('PATH', 'earlier')
  lookWhereItWasInstalled()
  const folders = process.env.PATH?.split(delimiter)
  // Only three entries are compared, for the folders below ProgramFiles, which isn't stubbed,
  // follow them.
  expect(folders?.slice(0, 3)).toEqual(['earlier', join(winget, 'Links'), dirname(unlinked)])
})
