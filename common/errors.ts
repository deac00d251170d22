import type { TransferProblem } from './drive'
import type { NameFault } from './fileNames'
import type { FileProblem } from './media'
import type { DraftName } from './projects'

/** Why a project's name or folder was refused. */
export type ProjectRefusal =
  | NameFault
  | 'duplicate'
  | 'folderExists'
  | 'folderTooDeep'
  /** It was renamed, moved or removed, or its drive is unplugged. */
  | 'folderMissing'
  /** It isn't the folder of the project that is looked for. */
  | 'otherFolder'
  /** There is another project in it. */
  | 'folderShared'
  /** Something else has its place. */
  | 'folderReplaced'

/** Why a video was not posted to TikTok. For each, the page has a rule who waits, and words. */
export interface PostFailures {
  /** No browser was found that can post. */
  TikTokRuntimeMissing: never
  /** The browser of an account did not start. */
  TikTokLaunchFailed: FileProblem
  /** The account is signed out, or another one is signed in in its place. */
  TikTokLoginExpired: never
  /** TikTok takes no more from the account for a while. */
  TikTokRateLimited: never
  TikTokProxyError: never
  /** The upload ledger tells whether the video may be on TikTok all the same. */
  TikTokUploadFailed: FileProblem | 'VIDEO_REFUSED'
  /** The user cancelled the post in time. */
  TikTokAborted: never
  TikTokBrowserClosed: never
  /** Another sign-in, check or post has the account's folder, or the window with its posts is open. */
  TikTokProfileLocked: never
  /** The page did not take the time that was asked for. */
  TikTokScheduleNotApplied: never
  TikTokDailyLimitReached: never
  TikTokCopyrightBlocked: never
  /** TikTok's page lacks a part that posting needs, or doesn't take what is filled in. */
  TikTokPageChanged: never
  /** TikTok asks for a person, and nobody came. */
  TikTokPersonNeeded: never
  /** The account can't post for everyone: TikTok offers only its followers. */
  TikTokAccountPrivate: never
}

/** The host's failures by name, each with the reasons that the page must tell apart. */
export interface HostFailures extends PostFailures {
  /** `ffmpeg` or `ffprobe` is missing, or a run of it failed. */
  FfmpegError: FileProblem
  IoError: FileProblem
  /** The drive of a folder is unplugged or out of reach. */
  SilentFolderError: never
  /** Another computer has changed this draft, and a save would replace that. */
  ChangedElsewhereError: DraftName
  CancelledError: never
  /** Arguments were refused: a name, an id, a folder, a path. */
  InvalidInputError: ProjectRefusal
  /** An inference model could not be loaded or run. */
  OnnxError:
    | 'vcredist_missing'
    | 'binary_corrupt'
    | 'binary_missing'
    /** The model itself, and a sound one could not be fetched. */
    | 'model_damaged'
    /** A model of others that is whole, and yet can't be loaded. */
    | 'model_unusable'
    /** The model for speech that ships can't write down what is said. */
    | 'knows_no_words'
    | 'unknown'
  /** A program or a model did not come. */
  AssetDownloadFailed:
    | 'offline'
    /** Its server gives it to nobody, or not here. */
    | 'refused'
    /** Something else came, or only a part of it. */
    | 'damaged'
    | 'diskFull'
    | 'notSaved'
  /** A file could not be sent to Google Drive, or fetched from there. */
  DriveUploadError: TransferProblem
  /** A recording could not be sent to the store of the online service. */
  VoiceUploadError: never
  /** A voice could not be fetched from there. The service gives out a new link for one that has ended. */
  VoiceDownloadError: 'linkEnded'
  /** Nobody can sign in where no window can be shown. */
  TikTokNoDisplay: never
  /** A video of a TikTok channel did not come. Where the disk took no more, that is an `IoError`. */
  TikTokDownloadFailed:
    | 'offline'
    | 'linkEnded'
    /** Only a part of it came, or something else. */
    | 'incomplete'
  TikTokDownloadAborted: never
}

export type FailureName = keyof HostFailures

const LONGEST_CAUSE_CHAIN = 8

/** Words that code chooses, such as "ENOSPC"; a text for people is none. */
const isWord = (value: unknown) => typeof value === 'string' && /^\w{1,60}$/.test(value)

/**
 * Tells developers what kind of failure it was, with its causes: "NativeCommandError < IoError ENOSPC".
 * Messages are left out, because they name files, folders and whatever else is the user's.
 */
export function kindOfFailure(error: unknown): string {
  const kinds: string[] = []
  for (let at = error; at instanceof Error && kinds.length < LONGEST_CAUSE_CHAIN; at = at.cause) {
    const { name, code, reason, problem }: KnownFields = at
    kinds.push([name, code ?? reason ?? problem].filter(isWord).join(' '))
  }
  return kinds.join(' < ') || 'NonError'
}

type KnownFields = Error & { code?: unknown; reason?: unknown; problem?: unknown }

/** Whether a request failed in this way; the failure then has its reason, if there is one. */
export const isFailure = <Name extends FailureName>(
  error: unknown,
  name: Name,
): error is Error & { reason?: HostFailures[Name] } => error instanceof Error && error.name === name

/** What is wrong with a file or a disk, where a request failed for that. */
export function fileProblemIn(error: unknown): FileProblem | undefined {
  if (isFailure(error, 'SilentFolderError')) return 'NO_ANSWER'
  if (isFailure(error, 'TikTokUploadFailed')) {
    return error.reason === 'VIDEO_REFUSED' ? undefined : error.reason
  }
  const isOfFiles =
    isFailure(error, 'IoError') ||
    isFailure(error, 'FfmpegError') ||
    isFailure(error, 'TikTokLaunchFailed')
  return isOfFiles ? error.reason : undefined
}
