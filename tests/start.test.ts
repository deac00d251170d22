/*
 * Starts the built program as a process of its own and checks what outlives it: stored data
 * should, helper programs should not. The first test takes one data folder through three starts,
 * ended by a quit, a kill and a quit, and notes each process so that the cleanup can reach it. The
 * second puts a script in the browser's place that fails once.
 */
import { type ChildProcess, execFileSync } from 'node:child_process'
import { once } from 'node:events'
import { mkdtemp, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { findBrowser } from '../host/shell/findBrowser'
import { invoke } from './support/application'
import { makeEndlessSound } from './support/clips'
import { startProgram } from './support/program'
import { removeFolder } from './support/removeFolder'

/**
 * Counts only programs that were started by an absolute path, since the line must begin with a
 * slash. Waiting for one match first shows that the list can find the program, so an empty list
 * later means something.
 */
const programsAbout = (path: string) =>
  execFileSync('ps', ['-eo', 'args'])
    .toString()
    .split('\n')
    .filter((line) => line.startsWith('/') && line.includes(path))

test('the page keeps its storage from start to start, and what is killed leaves nothing running', async () => {
  const userData = await mkdtemp(join(tmpdir(), 'quorvane-start-'))
  const running: ChildProcess[] = []

  async function start() {
    const started = await startProgram(userData)
    running.push(started.program)
    return started
  }

  async function quit({ program, page }: Awaited<ReturnType<typeof start>>) {
    // Listens before it asks, as the exit could otherwise come unnoticed. The answer is the exit
    // code and the signal, so [0, null] is an orderly end.
    const ended = once(program, 'exit')
    await page.evaluate(() => void api.quit()).catch(() => {}) // it may be gone before it answers
    return ended
  }

  try {
    const first = await start()
    for (const output of [first.program.stdout, first.program.stderr]) output?.destroy() // as a closed terminal does
    await first.page.evaluate(async () => {
      localStorage.setItem('quorvane:language', 'en')
      await api.secrets.save('a token')
    })
    expect(await quit(first)).toEqual([0, null])

    const second = await start()
    expect(await second.page.evaluate(() => localStorage.getItem('quorvane:language'))).toBe('en')
    expect(await second.page.evaluate(() => api.secrets.load())).toBe('a token')

    const endless = join(userData, 'endless.wav')
    await makeEndlessSound(endless)
    void invoke(second.page, 'voice:transcribe_segments', { filePath: endless }).catch(() => {})
    await expect.poll(() => programsAbout(endless)).toHaveLength(1)
    await invoke(second.page, 'ping') // by then the host has noted the program
    // SIGKILL cannot be caught, so the host has no chance to clean up. The list must become empty
    // before the third start, which therefore cannot be what ends the program.
    second.program.kill('SIGKILL')
    await expect.poll(() => programsAbout(endless)).toEqual([])

    const third = await start()
    expect(await invoke(third.page, 'ping')).toBe('pong')
    await quit(third) // a browser that loses its host writes to the folder for a moment longer
  } finally {
    for (const program of running) program.kill('SIGKILL')
    await removeFolder(userData)
  }
})

test.skipIf(process.platform === 'win32')(
  'a browser that crashes as it starts gets a second try',
  async () => {
    const folder = await mkdtemp(join(tmpdir(), 'quorvane-start-'))
    const browser = join(folder, 'browser')
    // mkdir succeeds only the first time, and then the shell kills itself. On the second run the
    // folder exists, so the kill is skipped and exec turns the shell into the real browser with
    // the same arguments.
    const script = `#!/bin/sh\nmkdir '${folder}/crashed' && kill -9 $$\nexec '${findBrowser()}' "$@"\n`
    await writeFile(browser, script, { mode: 0o755 })
    const { program, page } = await startProgram(join(folder, 'data'), {
      QUORVANE_BROWSER: browser,
    })
    try {
      expect(await invoke(page, 'ping')).toBe('pong')
    } finally {
      const ended = once(program, 'exit')
      program.kill()
      await ended
      await removeFolder(folder)
    }
  },
)
