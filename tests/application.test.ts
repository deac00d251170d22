/*
 * Drives the whole application, host, service and page, through one instance that the tests share.
 * Most steps run in the page through its `api`, and the results are checked there, on disk or in
 * the host, which runs in this same process. The tests run in order and leave their marks on the
 * shared page, so those that change it for a while put it back. The last one ends the application
 * and has to stay last.
 */
import { execFileSync } from 'node:child_process'
import { mkdir, readdir, readFile, writeFile } from 'node:fs/promises'
import { type IncomingMessage, Server, type ServerResponse } from 'node:http'
import { join } from 'node:path'
import type { ElementHandle, HTTPRequest } from 'puppeteer-core'
import { afterAll, beforeAll, expect, onTestFinished, test, vi } from 'vitest'
import { CHANNEL_NAMES } from '../common/channels'
import type { HostEvents } from '../common/events'
import { enqueue } from '../host/lib/atomicFile'
import { startHost } from '../host/main'
import { FIRST_SIGHT } from '../host/shell/PageLoading'
import * as service from '../service/service'
import { freePort, invoke, rootDir, startApplication } from './support/application'
import { bundle } from './support/bundle'
import { dropFiles } from './support/dropFiles'
import { makeHugeVideo } from './support/hugeVideo'

let app: Awaited<ReturnType<typeof startApplication>>
beforeAll(async () => {
  app = await startApplication()
  await app.page.waitForFunction(() => !document.getElementById('splash')) // it lies over the page
})
afterAll(() => app.stop())

/** The failure of a request, as the page's own code sees it. */
const failure = (channel: string, ...args: unknown[]) =>
  app.page.evaluate(
    (name, given) =>
      api.invoke(name as never, ...(given as never)).then(
        () => null,
        ({ name, message, reason }) => ({ name, message, reason }),
      ),
    channel,
    args,
  )

/** Listens in the page from the moment this resolves; the answer waits for the first event. */
async function listen(event: keyof HostEvents) {
  // The promise is wrapped in an object because `evaluateHandle` would wait for a bare one, and
  // `listen` would then not resolve before the event had come.
  const heard = await app.page.evaluateHandle(
    (name) => ({ first: new Promise((resolve) => api.on(name, resolve)) }),
    event,
  )
  return () => heard.evaluate(({ first }) => first)
}

test('the bridge lets the channels of the table through and no other', async () => {
  // The number has to change with the table, so a channel cannot be added or lost unnoticed.
  expect(CHANNEL_NAMES).toHaveLength(129)
  expect(await invoke(app.page, 'list_projects')).toEqual([])
  expect(await failure('push:start', {})).toMatchObject({
    message: 'Blocked IPC channel: push:start',
  })
})

test('the key of this run is not for others to see', async () => {
  const key = await app.page.evaluate(() => localStorage.getItem('quorvane-key'))
  expect(key).toMatch(/.{32}/)
  expect(app.page.url()).not.toContain(key)
  const programs = execFileSync('ps', ['-eo', 'args']).toString()
  // Shows that the list does contain this run's command lines. Without it, the next expectation
  // would also pass on an empty list.
  expect(programs).toContain(app.userData)
  expect(programs).not.toContain(key)
})

test('a host failure arrives with its name, its text and its reason', async () => {
  expect(await failure('create_project', { name: 'a..b', parentPath: '/' })).toEqual({
    name: 'InvalidInputError',
    message: 'Invalid characters in project name: a..b',
    reason: 'invalid',
  })
  // Here the argument itself is incomplete, and the message must name the field that is missing.
  expect(await failure('create_project', { name: 'a' })).toMatchObject({
    name: 'InvalidInputError',
    message: expect.stringContaining('parentPath'),
  })
  expect(await failure('fs:stat', join(app.folder, 'nowhere'))).toMatchObject({
    message: expect.stringContaining('ENOENT'),
  })
})

test('a project is created where the user wants it, and both its records agree', async () => {
  const project = await invoke(app.page, 'create_project', {
    name: 'Áo thun mùa hè',
    parentPath: app.folder,
  })
  const dir = join(app.folder, 'Áo thun mùa hè')
  expect(project.dir).toBe(dir)
  // `readdir` promises no order, hence both sides are sorted.
  expect((await readdir(dir, { recursive: true })).sort()).toEqual(
    ['.tmp', 'normalized', 'normalized/audio', 'normalized/video', 'project.json', 'videos'].sort(),
  )
  const registry = await readFile(join(app.userData, 'storage/projects.json'), 'utf8')
  // Compares the exact text, so this must be the one project so far: the first test found none,
  // and the refused ones above must have left nothing behind.
  expect(registry).toBe(JSON.stringify([project]))
  expect(await readFile(join(dir, 'project.json'), 'utf8')).toBe(JSON.stringify(project))
})

test('bytes arrive as bytes', async () => {
  const path = join(app.folder, 'sound.wav')
  // 255 and 128 are not valid UTF-8 here and would come out changed if the bytes travelled as
  // text.
  await writeFile(path, Buffer.from([0, 255, 128, 10]))
  const bytes = await app.page.evaluate(
    async (path) => [...(await api.invoke('media:read', { path }))],
    path,
  )
  expect(bytes).toEqual([0, 255, 128, 10])
})

test('picked and dropped files have their paths at once, also those in a folder', async () => {
  const folder = join(app.folder, 'cảnh quay')
  await mkdir(join(folder, 'beach #1'), { recursive: true })
  await mkdir(join(folder, 'empty'))
  // In the order expected from the folder: 2 before 10, which sorting by letters would reverse,
  // and the subfolder after the files. The `#` and the accents would break a path put unescaped
  // into an address.
  const files = ['2.mp4', '10.mp4', 'beach #1/1.mov'].map((name) => join(folder, name))
  const [file = ''] = files
  // These lie in the same folder but must not turn up among the paths.
  const hidden = ['.hidden.mp4', 'Thumbs.db'].map((name) => join(folder, name))
  for (const path of [...files, ...hidden]) await writeFile(path, 'x')

  await app.page.evaluate(() => {
    const input = Object.assign(document.createElement('input'), { type: 'file', multiple: true })
    input.id = 'picker'
    // The screen below still changes, and a drop on what was just drawn anew is refused.
    input.style = 'position: fixed; inset: 0; z-index: 999'
    document.body.append(input)
    const seen: string[][] = []
    Object.assign(globalThis, { seen })
    // `getPathForFile` is called within the event and its result used without waiting, which is
    // what "at once" means here.
    const look = (list?: FileList | null) => seen.push([...(list ?? [])].map(api.getPathForFile))
    input.addEventListener('change', () => look(input.files))
    document.addEventListener('dragover', (event) => event.preventDefault())
    input.addEventListener('drop', (event) => look(event.dataTransfer?.files))
  })

  const picker = (await app.page.$('#picker')) as ElementHandle<HTMLInputElement>
  await picker.uploadFile(...files)
  await dropFiles(app.page, [file, folder])
  const seen = () => app.page.evaluate('seen')
  // The first file comes twice in the second list: once dropped by itself and once as part of its
  // folder.
  await expect.poll(seen).toEqual([files, [file, ...files]])
  await picker.evaluate((input) => {
    const asked = new Map<number, File[]>()
    // Moves the input out of sight at the very moment a request for paths is noted, so the drop
    // must still reach its first target. It calls the prototype's `set`, since `asked.set` would
    // call itself without end.
    asked.set = (...request) => {
      input.style.top = '100%' // the view moves on while the host looks for the paths
      return Map.prototype.set.apply(asked, request)
    }
    globalThis.filesToLocate = asked
  })
  await dropFiles(app.page, [join(folder, 'empty')])
  // An empty folder still yields a drop, with an empty list.
  await expect.poll(seen).toEqual([files, [file, ...files], []])
  await picker.evaluate((input) => input.remove())
})

test('a video of two gigabytes plays and seeks without being read into memory', async () => {
  const path = join(app.folder, 'long.mp4')
  await makeHugeVideo(path)
  const memory = () => process.memoryUsage().rss
  const before = memory()
  const seen = await app.page.evaluate(async (path) => {
    const video = Object.assign(document.createElement('video'), { muted: true })
    video.src = api.mediaUrl(path)
    document.body.append(video)
    const event = (name: string) => new Promise((resolve) => video.addEventListener(name, resolve))
    // Listens before playing starts, or the event could be missed.
    await Promise.all([event('playing'), video.play()])
    video.currentTime = 1.5
    await event('seeked')
    return { at: video.currentTime, width: video.videoWidth, duration: video.duration }
  }, path)
  expect(seen.at).toBeGreaterThanOrEqual(1.5)
  expect(seen).toMatchObject({ width: 90, duration: 2 })
  // The host runs in this process, so a file read whole would show up here. The limit is 200 MiB,
  // about a tenth of the video.
  expect(memory() - before).toBeLessThan(200 * 2 ** 20)
})

test('a connection lost in the host reaches the page, which may be installing an update', async () => {
  const received = await listen('updater:install-error')
  // Built as `fetch` reports a lost connection: a general message, with the actual error as its
  // cause. The page gets the one word `network`.
  const lost = new TypeError('fetch failed', { cause: new Error('read ECONNRESET') })
  // Only the application's own listener, for the test runner's would count it as a failed test.
  process.listeners('unhandledRejection').at(-1)?.(lost, Promise.resolve())
  expect(await received()).toBe('network')
})

test('the page may notify the user and fill the clipboard', async () => {
  const names = ['notifications', 'clipboard-write'] as PermissionName[]
  const states = await app.page.evaluate(
    (names) =>
      Promise.all(names.map(async (name) => (await navigator.permissions.query({ name })).state)),
    names,
  )
  expect(states).toEqual(['granted', 'granted'])
})

test('a second start hands its link to the first and ends', async () => {
  const received = await listen('drive:callback')
  // The empty part between the two commas must not become a file id.
  const link = 'quorvane-tools://drive?drive=ok&picked=a,,b'
  // The same arguments as those of the running application, with the link added. Null tells that
  // no second host was started.
  expect(await startHost({ rootDir, args: [...app.args, link], service })).toBeNull()
  expect(await received()).toEqual({ status: 'ok', pickedFileIds: ['a', 'b'] })
})

// A stored theme wins over that of the system, in both directions; without one, the system
// decides.
test.each([
  { stored: 'light', system: 'dark', painted: 'light' },
  { stored: 'dark', system: 'light', painted: 'dark' },
  { stored: null, system: 'light', painted: 'light' },
])('no other theme flashes before the page runs: %j', async ({ stored, system, painted }) => {
  const { page } = app
  await page.emulateMediaFeatures([{ name: 'prefers-color-scheme', value: system }])
  await page.evaluate((theme) => {
    if (theme) localStorage.setItem('quorvane-theme', theme)
    else localStorage.removeItem('quorvane-theme')
  }, stored)
  const empty = { contentType: 'text/javascript', body: '' }
  // The page's scripts arrive empty, so the colours seen cannot come from them. Once interception
  // is on, a request waits until it is answered or continued, hence the second branch.
  const holdBack = (request: HTTPRequest) =>
    /assets.*js$/.test(request.url()) ? request.respond(empty) : request.continue()
  await page.setRequestInterception(true)
  page.on('request', holdBack)
  await page.reload()
  expect(await page.evaluate(() => getComputedStyle(document.body).colorScheme)).toBe(painted)
  // Undone here because the later tests load the same page with its scripts.
  page.off('request', holdBack)
  await page.setRequestInterception(false)

  // What the window shows before.
  const { href } = new URL('/', page.url())
  await page.goto(FIRST_SIGHT)
  const background = () => getComputedStyle(document.documentElement).backgroundColor
  expect(await page.evaluate(background)).toBe(
    painted === 'dark' ? 'rgb(20, 12, 18)' : 'rgb(253, 250, 252)',
  )
  await page.goto(href)
})

test('a lost page comes back where it was, with its storage; lost there again, it begins anew', async () => {
  vi.setSystemTime(Date.now()) // stands still: what is lost there an hour later comes back there too
  onTestFinished(() => void vi.useRealTimers())
  const lose = async (address: string) => {
    await app.page.evaluate(() => {
      localStorage.setItem('quorvane:language', 'en')
      // Changes the address without loading anything, so each loss happens at `/?tab=2`.
      history.pushState(null, '', '/?tab=2')
    })
    // This navigation is meant to fail, so its rejection is swallowed.
    await app.page.goto(address).catch(() => {})
  }
  const state = () =>
    app.page.evaluate(async () => [
      await api.ping(),
      localStorage.getItem('quorvane:language'),
      location.pathname + location.search,
      document.readyState, // until then the next loss would count as another vain load
    ])
  const isBackAt = (place: string) =>
    expect.poll(() => state().catch(() => null)).toEqual(['pong', 'en', place, 'complete'])

  await lose('chrome://crash')
  await isBackAt('/?tab=2')
  // Nothing listens on a free port, so the connection is refused. This is the second loss at the
  // same place, and the page now starts at `/` instead of `/?tab=2`.
  await lose(`http://127.0.0.1:${await freePort()}`)
  await isBackAt('/')
  const log = await readFile(join(app.userData, 'logs/main.log'), 'utf8')
  expect(log).toContain('[main] render-process-gone: ')
  expect(log).toContain('[main] did-fail-load: ERR_CONNECTION_REFUSED')
})

test.each([/^.start$/, /^.bridge.js$/, /index-.+js$/, /index-.+css$/])(
  'a page whose part %s was cut off is loaded again',
  async (part) => {
    const cutOff = vi.fn((response: ServerResponse) => {
      // Promises 1000 bytes, sends the 15 of the doctype and breaks the connection, so the browser
      // knows that the part is incomplete.
      response.writeHead(200, { 'Content-Length': 1000, 'Content-Type': 'text/html' })
      response.write('<!doctype html>', () => response.destroy())
    })
    // Taken before the spy replaces it, or passing an event on would lead back into the spy.
    const { emit } = Server.prototype
    type Event = [name: string, request: IncomingMessage, response: ServerResponse]
    function emitUnlessCut(this: Server, ...event: unknown[]) {
      const [name, request, response] = event as Event
      // `lastCall` is undefined until the first cut, so one request is cut off and the next for
      // the same part is served whole.
      const isDue = name === 'request' && part.test(request.url ?? '') && !cutOff.mock.lastCall
      if (!isDue) return emit.apply(this, event as never)
      cutOff(response)
      return true
    }
    const serving = vi.spyOn(Server.prototype, 'emit').mockImplementation(emitUnlessCut)
    onTestFinished(() => serving.mockRestore())
    const session = await app.page.createCDPSession()
    // A cached part would not be requested again, and there would be nothing to cut.
    await session.send('Network.clearBrowserCache')
    await app.page.goto('chrome://crash').catch(() => {})
    // Waits for the cut first, as otherwise a whole page could be seen before anything had gone
    // wrong.
    await expect.poll(() => cutOff).toHaveBeenCalled()

    const state = () =>
      app.page.evaluate(async () => [
        await api.ping(),
        globalThis.lacksParts ?? document.title,
        document.readyState,
      ])
    const whole = ['pong', 'Quorvane Tools', 'complete']
    await expect.poll(() => state().catch(() => null)).toEqual(whole)
  },
)

test('the browser asks a page that nobody has touched before it closes the window', async () => {
  const session = await app.page.createCDPSession()
  // Marks the document that is about to go. The new one lacks the mark, so `isTouched` cannot be
  // satisfied by the page from before the reload.
  await session.send('Runtime.evaluate', { expression: 'globalThis.isOld = true' })
  await session.send('Page.reload')
  const isTouched = async () => {
    // Not through `page.evaluate`, which counts as a touch itself.
    const expression =
      '!globalThis.isOld && document.readyState === "complete" && navigator.userActivation.hasBeenActive'
    return (await session.send('Runtime.evaluate', { expression })).result.value
  }
  await expect.poll(isTouched).toBe(true)
})

test('Ctrl+Z takes back what was typed only while the user is there', async () => {
  const { page } = app
  await page.evaluate(await bundle('host/shell/bridge/appWindow.ts'))
  await page.evaluate('module.behaveAsApplication()') // as in the window that users have
  const field = await page.evaluateHandle(() =>
    document.body.appendChild(document.createElement('textarea')),
  )
  const takeBack = async () => {
    await page.keyboard.down('Control')
    await page.keyboard.press('z')
    await page.keyboard.up('Control')
    return field.evaluate(({ value }) => value)
  }
  await field.focus()
  await page.keyboard.type('Hi')
  await field.evaluate((element) => element.blur())
  // The field has lost the focus, so the keys must leave its text alone.
  expect(await takeBack()).toBe('Hi')
  await field.focus()
  // How much one step takes back is up to the browser, so any change will do.
  expect(await takeBack()).not.toBe('Hi')
})

test('the application ends from its tray once the user has confirmed and all is written', async () => {
  // The answers to two questions, in turn: the first quit is declined with 1, and the ping shows
  // that the application lives on; the second is confirmed with 0.
  app.answers.messageBox.push(1, 0)
  const quit = () => app.pressTrayItem('Thoát ứng dụng · Quit')
  quit()
  expect(await invoke(app.page, 'ping')).toBe('pong')
  const written = vi.fn()
  const serviceAnswers = () =>
    fetch(app.service.address).then(
      () => true,
      () => false,
    )
  // Of all that the application ends, the service is the last.
  enqueue('on a slow drive', async () => {
    // This write finishes only after the service has stopped answering, so the application has to
    // wait for it even when everything else has ended.
    await expect.poll(serviceAnswers).toBe(false)
    written()
  })
  quit()
  await app.end
  // By the time `app.end` resolves the write must be done, not merely begun.
  expect(written).toHaveBeenCalled()
})
