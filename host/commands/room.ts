import type { ManagedRuntime } from 'effect'
import type { Effect } from 'effect/Effect'
import type { AnyChannelName, ChannelArgs, ChannelResult, rooms } from '../../common/channels'
import type { HostEvents } from '../../common/events'
import type { FileServer } from '../lib/askServer'
import type { DesktopRuntime, Folders } from '../runtime'
import type { Shell } from '../shell/Shell'

type Services = ManagedRuntime.ManagedRuntime.Services<DesktopRuntime>

export interface QuitOptions {
  /** Starts what is then the newest version, with the same command line. */
  startAgain?: boolean
}

/** What the rooms answer requests with. */
export interface Host extends Shell {
  /** Runs work that ends when the page has gone, for nobody would hear of its result. */
  runForPage: <A, E>(work: Effect<A, E, Services>) => Promise<A>
  /** Runs work that goes on without the page, such as saving what the user has made. */
  runToEnd: DesktopRuntime['runPromise']
  folders: Folders
  /** Where Google answers, or who stands in for it. */
  google: () => Promise<FileServer>
  /** Where the online service has its voices. */
  voiceStore: () => Promise<FileServer>
  /** The address of what stands in for TikTok; null for the real one. */
  tiktokSite: () => Promise<string | null>
  /** Whether windows can be shown. */
  display: boolean
  /** Where updates are installed. */
  updatesDir: string
  isPackaged: boolean
  quit: (options?: QuitOptions) => void
  /** Aborted when the application ends. */
  quitting: AbortSignal
  /** Of the service that sends the notifications. */
  pushAddress: string
  /** Sends this event to the page, and progress not more often than it can be seen. */
  sender: <Event extends keyof HostEvents>(event: Event) => (payload: HostEvents[Event]) => void
}

type Result<Name extends AnyChannelName> = ChannelResult<Name> | Promise<ChannelResult<Name>>
type Row<Name extends AnyChannelName> = (...args: ChannelArgs<Name>) => Result<Name>

export type Room = keyof typeof rooms

/** A row for every request of a room; one that is missing or misspelt doesn't compile. */
export type Rows<Name extends Room> = {
  [Channel in keyof (typeof rooms)[Name]]: Channel extends AnyChannelName ? Row<Channel> : never
}

/** The rows of all rooms. */
export type Registry = { [Name in AnyChannelName]: Row<Name> }
