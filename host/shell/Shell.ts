import type { FileFilter } from '../../common/dialogs'
import type { HostEvents } from '../../common/events'
import type { Answer } from '../../common/peer'

/**
 * All that the application asks of the desktop it runs on. Only this folder knows how a wish is
 * met; another shell can take its place by implementing these interfaces.
 */
export interface Shell {
  readonly window: AppWindow
  readonly desktop: Desktop
  readonly hiddenPages: HiddenPages
}

/** The one main window and the page in it. */
export interface AppWindow {
  /** Opens the window with the page, or brings an open one forward. */
  show(): Promise<void>
  /** Brings forward what the user is being asked, be it in a dialog of the system or in the page. */
  showQuestion(): Promise<void>
  /** Takes the window out of sight; the page goes on working. */
  hide(): Promise<void>
  toggleMaximize(): Promise<void>
  isMaximized(): Promise<boolean>
  onResized(listener: () => void): void
  /** Sends an event to the page, or nowhere when there is no page. */
  send<Event extends keyof HostEvents>(event: Event, payload: HostEvents[Event]): void
  /** The same, and answers what its handler in the page does; fails when the page is lost. */
  ask<Event extends keyof HostEvents>(event: Event, payload: HostEvents[Event]): Promise<unknown>
  /** Aborted when the page has gone: nobody receives the answers to its requests any more. */
  readonly pageGone: AbortSignal
  /** Has the page save what the user did last, and answers whether it could. */
  isSaved(): Promise<boolean>
  /** Opens the window for the first time; `answer` answers the page's requests. */
  start(answer: Answer): Promise<void>
  /** Closes the window for good. */
  destroy(): Promise<void>
}

/** Pages of the application that nobody sees, opened for a picture of them. */
export interface HiddenPages {
  /** `path` is where the page lies on the application's own server, with its query. */
  open(path: string, size: { width: number; height: number }): Promise<HiddenPage>
}

export interface HiddenPage {
  /** Answers the value of a script, or what its promise brings. */
  evaluate(script: string): Promise<unknown>
  /** A PNG picture of the whole page, transparent where nothing is drawn. */
  takePicture(): Promise<Uint8Array>
  /** Leaves the page open, as it is now, for whoever asks for the same path next. */
  putBack(): void
  close(): Promise<void>
}

/** What the platform offers outside the window. */
export interface Desktop {
  /** The chosen paths; null when the user cancelled. */
  openDialog(options: OpenDialog): Promise<string[] | null>
  saveDialog(options: SaveDialog): Promise<string | null>
  /** The index of the pressed button; closing the box presses the cancel button. */
  messageBox(box: MessageBox): Promise<number>

  /** Does nothing where the platform has no notifications. */
  notify(title: string, body: string, onClick: () => void): void

  /**
   * Opens it in the given browser, else in the one that the user has chosen, else in a window of the
   * application.
   */
  openUrl(url: string, browser?: string): Promise<void>
  openFolder(path: string): Promise<void>
  /** Shows the item selected in the file manager, or else the folder that holds it. */
  reveal(path: string): Promise<void>
  trash(path: string): Promise<void>

  /** Keeps the computer from suspending until the returned function is called. */
  keepAwake(): () => void
  /** Returns false where the platform has no tray. */
  showTray(tray: Tray): Promise<boolean>
  /** Makes the application the one that opens links of this scheme. */
  registerScheme(scheme: string): Promise<void>
  readonly secrets: Secrets

  /** Ends every helper program that the desktop part started. */
  dispose(): Promise<void>
}

export interface OpenDialog {
  title: string
  directory: boolean
  multiple: boolean
  filters?: FileFilter[]
  startFolder?: string
}

export interface SaveDialog {
  title: string
  defaultPath?: string
  filters?: FileFilter[]
}

export interface MessageBox {
  title: string
  message: string
  detail?: string
  buttons: string[]
  defaultButton: number
  cancelButton: number
}

export interface Tray {
  icon: string
  tooltip: string
  /** `null` draws a separator. */
  menu: ({ label: string; onClick: () => void } | null)[]
  onClick: () => void
}

/** Short texts that must never lie on the disk in the clear, each under its name. */
export interface Secrets {
  read(name: string): Promise<string | null>
  write(name: string, secret: string): Promise<void>
  remove(name: string): Promise<void>
  /** Encrypts a secret that the caller keeps in a file of its own. */
  protect(secret: string): Promise<string>
  /** Decrypts it; null when it can no longer be read. */
  reveal(protectedText: string): Promise<string | null>
  /** Whether the platform has a protected storage at hand, such as a keyring. */
  areProtected(): Promise<boolean>
}
