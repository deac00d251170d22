/*
 * Drives a whole desktop on Linux, with small shell scripts in the part of the platform's programs
 * and `drawn` in that of the page. The answers of `drawn`, such as "drawn" or 7, occur nowhere
 * else, so they show that the page was asked. The scripts leave files in a temporary home, by
 * which a test learns how far they have come. Each test gets a new home and a new desktop, the
 * environment being set before that is opened, while `covers`, `page` and `drawn` are shared by
 * the tests.
 */
import { execFileSync } from 'node:child_process'
import { existsSync } from 'node:fs'
import { access, chmod, mkdir, mkdtemp, readFile, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { delimiter, join } from 'node:path'
import { inspect } from 'node:util'
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { isRunning } from '../../lib/scratch'
import type { Desktop } from '../Shell'
import { createDesktop } from './createDesktop'

/** Who hears of presses in the page, while dialogs cover it. */
const covers = new Set<(hasKeyboard: boolean) => void>()
/**
 * `drawn.gone` reads this at each call. A test that aborts it must put a new one in its place, or
 * later dialogs would end at once.
 */
let page = new AbortController()

const drawn = {
  openDialog: async () => ['drawn'],
  saveDialog: async () => 'drawn',
  messageBox: async () => 7,
  notify: () => {},
  openUrl: vi.fn(async () => {}),
  // A dialog started anew covers the page while the cover of its first run is still waiting to go,
  // so there can be two at a time.
  cover(onPress: (hasKeyboard: boolean) => void) {
    covers.add(onPress)
    return () => covers.delete(onPress)
  },
  gone: () => page.signal,
}

// Programs of the same names, put first on the search path, stand in for the desktop's own.
describe.runIf(process.platform === 'linux')('on Linux', () => {
  let home: string
  let desktop: Desktop

  beforeEach(async () => {
    home = await mkdtemp(join(tmpdir(), 'desktop-'))
    await mkdir(join(home, 'bin'))
    vi.stubEnv('HOME', home)
    vi.stubEnv('XDG_DATA_HOME', join(home, 'share'))
    vi.stubEnv('PATH', [join(home, 'bin'), process.env.PATH].join(delimiter))
    // Nothing listens there, so programs that aren't replaced can't reach the session of whoever
    // runs the tests.
    vi.stubEnv('DBUS_SESSION_BUS_ADDRESS', `unix:path=${join(home, 'no-bus')}`)
    desktop = open(true)
  })
  afterEach(async () => {
    // Programs still running could write into the folder while it is being removed.
    await desktop.dispose()
    vi.useRealTimers()
    vi.unstubAllEnvs()
    vi.restoreAllMocks()
    await rm(home, { recursive: true })
  })

  const open = (display: boolean, launchCommand = ['node', 'main']) =>
    createDesktop({ appDataDir: home, display, page: drawn, launchCommand })

  // Within a script, `$0` is the path of its own file, so marks such as `$0.open` land beside it
  // in `bin`.
  async function install(program: string, script: string) {
    const file = join(home, 'bin', program)
    await writeFile(file, `#!/bin/sh\n${script}\n`)
    await chmod(file, 0o755)
  }

  const files = { title: 'Video', directory: false, multiple: true }
  const question = {
    title: 'Thoát?',
    message: 'Thoát?',
    buttons: ['Thoát', 'Huỷ'],
    defaultButton: 1,
    cancelButton: 1,
  }

  // In the first case the paths are parted by `//:`, which leaves the line break inside the second
  // name alone; the message box takes the same successful end as a yes, button 0. The second ends
  // with the code that the environment gives zenity for cancelling. The third also ends with an
  // error, but one that means no dialog came up, so the next program is tried and then the page.
  test.each([
    ['printf "/a/xin chào.mp4//:/a/-b\\nc.mp4\\n"', ['/a/xin chào.mp4', '/a/-b\nc.mp4'], 0],
    ['exit $ZENITY_CANCEL', null, 1],
    ['echo "cannot open display" >&2; exit 1', ['drawn'], 7],
  ])('a dialog program that does `%s`', async (script, paths, button) => {
    await install('zenity', script)
    await install('kdialog', 'kill -ABRT $$')
    expect(await desktop.openDialog(files)).toEqual(paths)
    expect(await desktop.messageBox(question)).toBe(button)
    // The cover goes only `LONGEST_END_MS` after the program's end, hence the polling.
    await expect.poll(() => covers.size).toBe(0)
  })

  describe('while a dialog is open', () => {
    beforeEach(async () => {
      // Waits for its answer; started once more, it has another one.
      await install(
        'zenity',
        `[ -e "$0.open" ] && exec echo /anew; touch "$0.open"
         until [ -e "$0.answer" ]; do sleep 0.01; done; echo /first`,
      )
    })
    async function openFiles() {
      const answer = desktop.openDialog(files)
      await expect.poll(() => existsSync(join(home, 'bin/zenity.open'))).toBe(true)
      // Wrapped in an object, because an async function waits for a promise that it returns bare,
      // and the test could then do nothing before the answer.
      return { answer }
    }

    test('a press beside it shows it anew', async () => {
      const { answer } = await openFiles()
      // After 300 ms the press ends the first run. `runInFront` starts the command again, and the
      // script, finding its mark, answers `/anew`.
      for (const press of covers) press(true)
      expect(await answer).toEqual(['/anew'])
      await expect.poll(() => covers.size).toBe(0)
    })

    test('a press right after its answer leaves that as it is', async () => {
      const { answer } = await openFiles()
      // This stops both the timer of the press and the one that uncovers the page, so the answer
      // comes before either.
      vi.useFakeTimers({ toFake: ['setTimeout'] })
      for (const press of covers) press(true)
      await writeFile(join(home, 'bin/zenity.answer'), '')
      expect(await answer).toEqual(['/first'])
      expect(covers.size).toBe(1) // it may have been a double click
      vi.runAllTimers()
      expect(covers.size).toBe(0)
    })

    test('it ends with the page', async () => {
      const { answer } = await openFiles()
      page.abort()
      // The running dialog holds on to the old signal, so the page can be replaced before the
      // answer is in.
      page = new AbortController()
      expect(await answer).toBeNull()
    })
  })

  test('asks no program of the platform where there is no display', async () => {
    await install('zenity', 'echo /a')
    await install('yad', 'cat')
    const hidden = open(false)
    expect(await hidden.openDialog(files)).toEqual(['drawn'])
    const filters = [{ name: 'Video', extensions: ['mp4'] }]
    // The missing extension is added to the page's answer as well.
    expect(await hidden.saveDialog({ title: 'Lưu', filters })).toBe('drawn.mp4')
    expect(await hidden.showTray({ icon: '', tooltip: '', menu: [], onClick() {} })).toBe(false)
  })

  test('asks again before a completed file name overwrites a file', async () => {
    await writeFile(join(home, 'phim.mp4'), '')
    // Answers "phim", then whatever name it is given.
    await install(
      'zenity',
      `for arg; do case $arg in --filename=*phim.mp4) echo "${home}/phim.mp4"; exit;; esac; done
       echo asked >> "${home}/asked"; echo "${home}/phim"`,
    )
    const filters = [{ name: 'Video', extensions: ['mp4'] }]
    // The first answer, `phim`, is completed to `phim.mp4`, which exists, so the dialog opens
    // again with that as its default path. Its second answer needs no completing and is returned
    // without a third dialog.
    const path = await desktop.saveDialog({ title: 'Lưu', filters })
    expect(path).toBe(join(home, 'phim.mp4'))
    expect(await readFile(join(home, 'asked'), 'utf8')).toBe('asked\n')
  })

  test('passes on clicks on the tray until it is disposed', async () => {
    // `open` reports a click on the icon and a number one on the menu, counted with the separator:
    // 2 is "Thoát". `cat` then waits until its input is closed.
    await install('yad', `echo open; echo 2; cat; echo ended > "${home}/ended"`)
    const clicks: string[] = []
    const menu = [
      { label: 'Mở', onClick: () => clicks.push('first') },
      null,
      { label: 'Thoát', onClick: () => clicks.push('last') },
    ]
    desktop.showTray({ icon: '', tooltip: '', menu, onClick: () => clicks.push('icon') })
    await expect.poll(() => clicks).toEqual(['icon', 'last'])
    await desktop.dispose()
    // The file is there only if `dispose` let the program come to its own end and waited for it.
    await access(join(home, 'ended'))
  })

  test('ends programs that take no notice of it', async () => {
    // The script ignores the polite signal to end. It writes its process id under another name and
    // then renames the file, so that the test never reads a half-written one.
    const script = `trap '' TERM; echo $$ > "$0.new"; mv "$0.new" "$0.id"; while :; do sleep 0.1; done`
    await install('yad', script)
    await install('zenity', script)
    desktop.showTray({ icon: '', tooltip: '', menu: [], onClick() {} })
    void desktop.openDialog(files)
    const idFiles = ['yad.id', 'zenity.id'].map((name) => join(home, 'bin', name))
    await expect.poll(() => idFiles.every(existsSync)).toBe(true)
    const ids = await Promise.all(idFiles.map((file) => readFile(file, 'utf8')))
    await desktop.dispose()
    // Both must have gone: `some` is false only when neither runs any more.
    await expect.poll(() => ids.some((id) => isRunning(Number(id)))).toBe(false)
  })

  test('says that there is no tray when its program ends at once', async () => {
    await install('yad', 'exit 1')
    const tray = { icon: '', tooltip: '', menu: [], onClick() {} }
    expect(await desktop.showTray(tray)).toBe(false)
  })

  // After the name come the browser's script, the user id and how often the page has to open the
  // address. For root, `exit 0` plays a starter that reports success though no browser opens, so
  // only the user id can give it away.
  test.each([
    ['the user’s browser', 'echo "$1" > "$0.opened"', 1000, 0],
    ['a window of the application where there is no browser', undefined, 1000, 1],
    ['a window of the application for root, whose browser does not start', 'exit 0', 0, 1],
  ])('opens a web page in %s', async (_, browser, user, drawnPages) => {
    vi.spyOn(process, 'getuid').mockReturnValue(user)
    vi.stubEnv('XDG_DATA_DIRS', home)
    vi.stubEnv('BROWSER', join(home, 'bin/browser'))
    if (browser) await install('browser', browser)
    else vi.stubEnv('PATH', join(home, 'bin'))
    // `drawn` outlives a test, and with it the calls counted so far.
    drawn.openUrl.mockClear()
    await desktop.openUrl('https://example.com/?secret')
    expect(drawn.openUrl).toHaveBeenCalledTimes(drawnPages)
    const opened = readFile(join(home, 'bin/browser.opened'), 'utf8').catch(() => null)
    expect(await opened).toBe(drawnPages ? null : 'https://example.com/?secret\n')
  })

  test('a browser that is not there leaves no address in the log', async () => {
    vi.spyOn(process, 'getuid').mockReturnValue(1000)
    // With a browser named, the error is thrown on instead of the page opening the address; the
    // `catch` turns it into a value to look at.
    const failure = await desktop.openUrl('https://example.com/?secret', '/none').catch((e) => e)
    expect(inspect(failure)).toMatch(/ENOENT/)
    // `inspect` also prints an error's further properties, and Node puts the arguments of a
    // program that failed to start among those.
    expect(inspect(failure)).not.toMatch(/secret/)
  })

  test('moves a file to the trash, not what its name would match as a pattern', async () => {
    await writeFile(join(home, 'a*.mp4'), '')
    // As a pattern, `a*.mp4` would match this file too.
    await writeFile(join(home, 'a1.mp4'), '')
    await desktop.trash(join(home, 'a*.mp4'))
    await expect(access(join(home, 'a*.mp4'))).rejects.toThrow()
    await access(join(home, 'a1.mp4'))
  })

  test('registers its links once', async () => {
    // Adds a line at each call, so a second registration would show.
    await install('xdg-mime', `echo "$@" >> "${home}/registered"`)
    await desktop.registerScheme('quorvane-tools')
    await desktop.registerScheme('quorvane-tools')
    expect(await readFile(join(home, 'registered'), 'utf8')).toBe(
      'default quorvane-tools.desktop x-scheme-handler/quorvane-tools\n',
    )
  })

  test('a link starts what has registered last, with its arguments as they are', async () => {
    await install('xdg-mime', '')
    await desktop.registerScheme('quorvane-tools')
    const args = [`--user-data=/Tài liệu của An/"a' $b \\c"`, '--']
    const print = [process.execPath, '-p', 'JSON.stringify(process.argv.slice(1))', '--']
    // The same scheme with another launch command, which has to replace the one registered before.
    await open(true, [...print, ...args]).registerScheme('quorvane-tools')

    const folder = join(home, 'share/applications')
    const entry = await readFile(join(folder, 'quorvane-tools.desktop'), 'utf8')
    // As the simplest opener does it, which knows no quotes.
    const [program = '', script = ''] = /^Exec=(.+)$/m.exec(entry)?.[1]?.split(' ') ?? []
    // The third piece, `%u`, is left out, and the link is passed in its place.
    const link = 'quorvane-tools://drive?drive=ok&picked=a'
    const printed = execFileSync(program, [script, link], { encoding: 'utf8' })
    expect(JSON.parse(printed)).toEqual([...args, link])
  })

  test('keeps secrets where the platform has no protected storage', async () => {
    await desktop.secrets.write('token', 'one')
    // A new desktop on the same folder stands for the next start of the application: it can know
    // the value only from what the first one stored.
    expect(await open(true).secrets.read('token')).toBe('one')
  })
})
