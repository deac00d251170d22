/*
 * Gives each way a post or sign-in can fail a name and a default message, and carries both in one
 * error class. Callers tell failures apart by `name`, not by the message, which may be worded for
 * the case. The record is typed by the union, so a new name doesn't compile until it has a
 * message.
 */
import type { HostFailures, PostFailures } from '../../../common/errors'

/** Those of a post, and of a sign-in. */
export type TikTokFailure = keyof PostFailures | 'TikTokNoDisplay'

/** What is said of a failure that says nothing itself. */
const MESSAGES: Record<TikTokFailure, string> = {
  TikTokRuntimeMissing: 'TikTok browser runtime not installed',
  TikTokLaunchFailed: 'Chrome failed to start',
  TikTokLoginExpired: 'TikTok session expired - re-login required',
  TikTokRateLimited: 'TikTok is temporarily throttling this account - try again later',
  TikTokProxyError: 'The proxy does not answer',
  TikTokUploadFailed: 'The video could not be posted',
  TikTokAborted: 'Upload aborted by user',
  TikTokBrowserClosed: 'Browser closed before upload finished',
  TikTokProfileLocked: 'Profile is already in use by another session',
  TikTokScheduleNotApplied: 'TikTok did not take the time of the post',
  TikTokDailyLimitReached: 'This account has reached its daily posting limit',
  TikTokCopyrightBlocked: 'TikTok flagged a copyright/content issue - this video was not posted',
  TikTokPageChanged: "TikTok's page is not as it was",
  TikTokPersonNeeded: 'TikTok asks for a person, and nobody came',
  TikTokAccountPrivate: 'TikTok lets this account post for its followers only',
  TikTokNoDisplay: 'Nobody can use a window without a display',
}

/** A failure that the page tells by its name. */
export class TikTokError<Name extends TikTokFailure = TikTokFailure> extends Error {
  readonly reason?: HostFailures[Name]

  /**
   * Only an undefined `message` takes the default, so pass undefined to give a `reason` alone; an
   * empty string stays empty.
   */
  constructor(name: Name, message: string = MESSAGES[name], reason?: HostFailures[Name]) {
    super(message)
    // Replaces the inherited 'Error': `onceMoreIfClosed` compares this with 'TikTokBrowserClosed'
    // and would never retry without it.
    this.name = name
    this.reason = reason
  }
}
