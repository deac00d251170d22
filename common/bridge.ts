import type { AnyChannelName, ChannelArgs, ChannelName, ChannelResult } from './channels'
import type { HostEvents } from './events'

type Request<Name extends AnyChannelName> = (
  ...args: ChannelArgs<Name>
) => Promise<ChannelResult<Name>>

/** The page's only way to the host: the global `api`. */
export interface Bridge {
  /** Rejects a channel that is not in the table without asking the host. */
  invoke<Name extends ChannelName>(
    channel: Name,
    ...args: ChannelArgs<Name>
  ): Promise<ChannelResult<Name>>
  /** Returns a function that removes this one handler. */
  on<Event extends keyof HostEvents>(
    channel: Event,
    handler: (payload: HostEvents[Event]) => void,
  ): () => void
  /** The path of a file that was dropped or picked. */
  getPathForFile(file: File): string
  /**
   * The address under which `img`, `video`, `audio`, `fetch` and canvas get a local file. It holds
   * for this run of the application only.
   */
  mediaUrl(path: string): string

  /**
   * Only one page works at a time, or two would replace each other's changes. Answers null when it is
   * this one from now on.
   */
  takeTurn(turn: Turn): Promise<OtherPage | null>

  win: {
    /** Brings the window before all others. */
    show: Request<'win:show'>
    minimize: Request<'win:minimize'>
    maximize: Request<'win:maximize'>
    close: Request<'win:close'>
    isMaximized: Request<'win:isMaximized'>
    onResized(handler: () => void): () => void
  }
  dialog: {
    open: Request<'dialog:open'>
    save: Request<'dialog:save'>
  }
  shell: {
    reveal: Request<'shell:reveal'>
    openFolder: Request<'shell:openFolder'>
    openUrl: Request<'shell:openUrl'>
    openUrlInChrome: Request<'shell:openUrlInChrome'>
  }
  debug: {
    revealVideoGenLog: Request<'debug:reveal_video_gen_log'>
  }
  fs: {
    stat: Request<'fs:stat'>
    exists: Request<'fs:exists'>
    readdir: Request<'fs:readdir'>
    trash: Request<'fs:trash'>
  }
  updater: {
    check: Request<'updater:check'>
    downloadAndInstall: Request<'updater:downloadAndInstall'>
  }
  assets: {
    check: Request<'assets:check'>
    download: Request<'assets:download'>
  }
  notify: {
    show(title: string, body: string): Promise<void>
  }
  push: {
    /** Answers the push token; null when push could not start. */
    start: Request<'push:start'>
    stop: Request<'push:stop'>
  }
  /** The session token, kept in the platform's protected storage. */
  secrets: {
    load: Request<'secrets:load'>
    save: Request<'secrets:save'>
    clear: Request<'secrets:clear'>
  }
  /** Paths of the host's platform. */
  path: {
    join(...parts: string[]): string
    /** What the user means with `path` in a folder; it may be a full one itself. */
    resolve(folder: string, path: string): string
    dirname(path: string): string
    sep: string
  }

  /** Where the online service answers, without a slash at its end. */
  serviceAddress: string
  /** That service runs in this application, and no other computer reaches it. */
  hasOwnService: boolean
  quit: Request<'app:quit'>
  isBusy: Request<'app:isBusy'>
  /** "darwin", "win32", "linux" or another name that Node.js gives the platform. */
  platform: string
  isPackaged: Request<'app:isPackaged'>
  getDocumentsPath: Request<'app:getDocumentsPath'>
  getVersion: Request<'app:getVersion'>
  getDeviceName: Request<'app:getDeviceName'>
  getTelemetryInfo: Request<'app:getTelemetryInfo'>
  ping: Request<'ping'>
}

/**
 * Why a page may not begin: another one works, and does something that would be lost, or could not
 * save what the user did last.
 */
export type OtherPage = 'open' | 'busy' | 'unsaved'

/** Whether a page takes the place of another one: never, if that loses nothing, or also if work stops. */
export type Turn = 'ifFree' | 'takeOver' | 'stopWork'

declare global {
  const api: Bridge
}
