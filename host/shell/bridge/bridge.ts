/*
 * Gives the page a frozen global `api` whose calls travel over one connection to the host, and
 * answers what the host asks in return. Such a question comes in by name through `answers`, where
 * `event` hands its payload to the handlers that the page registered with `on`. When a broken
 * connection stands again, the cover beneath dialogs is lifted and a turn that this page held is
 * asked for anew. Log lines, resizes and dropped or picked files also go to the host from here.
 */
import type { Bridge, OtherPage, Turn } from '../../../common/bridge'
import type { HostFacts } from '../PageWindow'
import { behaveAsApplication } from './appWindow'
import { coverBeneathDialogs } from './dialogCover'
import { drawnDialogs, explainRefusal } from './drawnDialogs'
import { holdFilesUntilLocated, pathOf } from './filePaths'
import { connectToHost } from './hostConnection'
import { signed } from './key'
import { hostPaths, mediaPath } from './paths'

/** The host writes these facts in front of this script. */
declare const hostFacts: HostFacts

declare global {
  /** Tells the host that a script or a style of the page has not arrived. */
  var lacksParts: boolean | undefined
}

/**
 * The wrapping object gives each registration an identity of its own: a function registered twice
 * is called twice, and removing one registration leaves the other.
 */
type Handler = { call: (payload: unknown) => unknown }

const { platform, channels, windowOrigin, serviceAddress, hasOwnService, hasFrame } = hostFacts
const allowed = new Set(channels)
const handlers = new Map<string, Set<Handler>>()

/** Answers when every handler is done, with what one of them says. */
async function tell(event: string, payload?: unknown) {
  // Handlers start in the order of their registration, without waiting for one another.
  const calls = Array.from(handlers.get(event) ?? [], ({ call }) => call(payload))
  // The order of registration decides, not who is done first, and only undefined counts as
  // silence: of undefined, false and 'x', the answer is false. One rejected handler makes the
  // whole call fail.
  return (await Promise.all(calls)).find((said) => said !== undefined)
}

/**
 * `host` is declared further down, which works because the callback reads it only at a press, long
 * after this script has run.
 */
const cover = coverBeneathDialogs((hasKeyboard) => host.tell('bridge:pressed', hasKeyboard))

/** What the host asks of the page. */
const answers: Record<string, (...args: never[]) => unknown> = {
  event: tell,
  alive: () => true,
  cover,
  openUrl(url: string) {
    // `open` returns null when the browser blocks the new window, and the host then hears false.
    // Clearing `opener` keeps the opened page from steering this one.
    const opened = open(url)
    if (opened) opened.opener = null
    return opened !== null
  },
  notify(title: string, body: string) {
    if (typeof Notification === 'undefined' || Notification.permission !== 'granted') return false
    // The host's request stays open until the user clicks the notification or it goes away. The
    // first event decides, so a close that follows a click changes nothing.
    return new Promise((resolve) => {
      const notification = new Notification(title, { body, icon: '/icon.png' })
      notification.onclick = () => resolve(true)
      notification.onclose = () => resolve(false)
      notification.onerror = () => resolve(false)
    })
  },
  ...drawnDialogs((folder) => host.call('bridge:list', folder)),
}

/**
 * Whether the host granted this page the turn when it last asked.
 */
let hasTurn = false

const host = connectToHost((name, args) => answers[name]?.(...(args as never[])), {
  refused: () => explainRefusal().then(() => location.reload()),
  /** Another page may have begun meanwhile. */
  async restored() {
    cover(false) // the dialogs have ended with the connection
    // A page that had no turn doesn't ask for one. If another page holds it by now, `takeTurn`
    // clears `hasTurn`, and the page's own handlers learn of it without a message from the host.
    if (hasTurn && (await takeTurn('ifFree'))) tell('page:replaced')
  },
})

async function takeTurn(turn: Turn) {
  const other = (await host.call('bridge:takeTurn', turn)) as OtherPage | null
  hasTurn = other === null
  return other
}

/**
 * `Promise<never>` fits any promise type, so the result type of each method below comes from
 * `Bridge` alone.
 */
const request =
  (channel: string) =>
  (...args: unknown[]) =>
    host.call(channel, ...args) as Promise<never>

function on(channel: string, call: (payload: never) => void) {
  const handler = { call } as Handler
  const registered = handlers.get(channel) ?? new Set()
  handlers.set(channel, registered.add(handler))
  // An emptied set stays in the map, so that later handlers of the channel join the same set that
  // earlier removers hold.
  return () => {
    registered.delete(handler)
  }
}

const api: Bridge = {
  invoke: (channel, ...args) =>
    allowed.has(channel)
      ? (host.call(channel, ...args) as Promise<never>)
      : Promise.reject(new Error(`Blocked IPC channel: ${channel}`)),
  on,
  getPathForFile: pathOf,
  mediaUrl: (path) => signed(mediaPath(path)),
  takeTurn,
  win: {
    show: request('win:show'),
    minimize: request('win:minimize'),
    maximize: request('win:maximize'),
    close: request('win:close'),
    isMaximized: request('win:isMaximized'),
    onResized: (handler) => on('win:resized', () => handler()),
  },
  dialog: { open: request('dialog:open'), save: request('dialog:save') },
  shell: {
    reveal: request('shell:reveal'),
    openFolder: request('shell:openFolder'),
    openUrl: request('shell:openUrl'),
    openUrlInChrome: request('shell:openUrlInChrome'),
  },
  debug: { revealVideoGenLog: request('debug:reveal_video_gen_log') },
  fs: {
    stat: request('fs:stat'),
    exists: request('fs:exists'),
    readdir: request('fs:readdir'),
    trash: request('fs:trash'),
  },
  updater: {
    check: request('updater:check'),
    downloadAndInstall: request('updater:downloadAndInstall'),
  },
  assets: { check: request('assets:check'), download: request('assets:download') },
  notify: { show: (title, body) => request('notify:show')({ title, body }) },
  push: { start: request('push:start'), stop: request('push:stop') },
  secrets: {
    load: request('secrets:load'),
    save: request('secrets:save'),
    clear: request('secrets:clear'),
  },
  path: hostPaths(platform),
  serviceAddress,
  hasOwnService,
  quit: request('app:quit'),
  isBusy: request('app:isBusy'),
  platform,
  isPackaged: request('app:isPackaged'),
  getDocumentsPath: request('app:getDocumentsPath'),
  getVersion: request('app:getVersion'),
  getDeviceName: request('app:getDeviceName'),
  getTelemetryInfo: request('app:getTelemetryInfo'),
  ping: request('ping'),
}

// Freezing reaches only one level deep, so the groups are frozen one by one before `api` itself.
for (const group of Object.values(api)) if (typeof group === 'object') Object.freeze(group)
// A property defined this way can be neither reassigned nor deleted. The drawn dialogs read
// `api.path` from here when they open.
Object.defineProperty(globalThis, 'api', { value: Object.freeze(api), enumerable: true })

for (const level of ['info', 'warn', 'error'] as const) {
  // The browser's own method is kept, so that lines still reach its console too.
  const write = console[level]
  console[level] = (...parts: unknown[]) => {
    write(...parts)
    host.tell('bridge:log', level, parts.map(describe).join(' '))
  }
}

addEventListener(
  'error',
  ({ target }) => {
    // An uncaught exception also raises 'error', but with the window as its target, and a failed
    // image is no missing part.
    if (target instanceof HTMLScriptElement || target instanceof HTMLLinkElement) {
      globalThis.lacksParts = true
    }
  },
  true, // such an event doesn't rise from its element
)
addEventListener('resize', () => host.tell('bridge:resized'))
holdFilesUntilLocated(host)
// A page under another origin keeps the browser's usual keys, menu and way of closing.
if (location.origin === windowOrigin) behaveAsApplication()
// For the styles of the page's own title bar.
document.documentElement.toggleAttribute('data-window-frame', hasFrame)

function describe(part: unknown) {
  if (part instanceof Error) return part.stack ?? String(part)
  // `JSON.stringify` would put quotes around texts and turn undefined into no text at all.
  if (typeof part !== 'object') return String(part)
  try {
    return JSON.stringify(part)
  } catch {
    return String(part) // it contains itself
  }
}
