/*
 * Runs `outcomeOf` over ended and unfinished posts. The status comes first: a queued post has no
 * outcome even with an error code. A failure with an unknown code goes back to its draft.
 */
import { expect, test } from 'vitest'
import { outcomeOf, type PostFields } from './outcome'

/**
 * A case that names no status is therefore a failed post.
 */
const END: PostFields = { status: 'failed', errorCode: null, errorReason: null }

// `backInDraft` outranks a cancelled status, hence the two cancelled cases.
test.each<[Partial<PostFields>, ReturnType<typeof outcomeOf>]>([
  [{ status: 'completed' }, 'posted'],
  [{ errorCode: 'InterruptedAfterPost' }, 'unsure'],
  [{ errorCode: 'PostedElsewhere', errorReason: 'Shop' }, 'elsewhere'],
  [{ errorCode: 'StartedElsewhere' }, 'elsewhere'],
  [{ errorCode: 'TikTokCopyrightBlocked' }, 'refused'],
  [{ errorCode: 'TikTokUploadFailed', errorReason: 'VIDEO_REFUSED' }, 'refused'],
  [{ errorCode: 'TikTokUploadFailed', errorReason: 'DAMAGED' }, 'backInDraft'],
  [{ errorCode: 'OfALaterVersion' }, 'backInDraft'],
  [{ status: 'cancelled' }, 'cancelled'],
  [{ status: 'cancelled', backInDraft: 'saved' }, 'backInDraft'],
  [{ status: 'queued', errorCode: 'TikTokRateLimited' }, null],
  [{ status: 'scheduled' }, null],
  [{ status: 'posting' }, null],
])('%o has ended: %s', (fields, expected) => {
  expect(outcomeOf({ ...END, ...fields })).toBe(expected)
})
