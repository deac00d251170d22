/*
 * Holds the requests about the user's referral link, code, referees and sales, with the query
 * options that cache what they read. They go through `referralRequest`, which checks the answer
 * against a form and carries a translated text for failures. The two changing requests, saving a
 * code and claiming a referral, have no query options; refreshing the cache after them is left to
 * their callers.
 */
import { queryOptions } from '@tanstack/react-query'
import { z } from 'zod'
import { flag } from '../../../../common/checks'
import type { MonthKey } from '../../../../common/months'
import {
  type MyReferral,
  myReferral,
  type Referees,
  type ReferralConversions,
  referees,
  referralConversions,
} from '../../../../common/referrals'
import { logInfo } from '../../../client/logging'
import { i18n } from '../../../i18n/i18n'
import { fetchServiceJson, LONGEST_WAIT_MS, RefusedError } from '../../../online/serviceRequest'

/** Only a request that changes something has a `body`. `failureText` is for the user. */
function referralRequest<Answer>(
  path: string,
  form: z.ZodType<Answer>,
  { failureText, body }: { failureText: string; body?: object },
) {
  // The presence of a body decides the method. The log label drops the query string, so a request
  // for one month's conversions is logged as `/me/conversions`.
  const method = body ? 'POST' : 'GET'
  return fetchServiceJson(`/server/referrals${path}`, form, {
    method,
    body,
    signal: AbortSignal.timeout(LONGEST_WAIT_MS),
    logLabel: `[referrals] ${method} ${path.replace(/\?.*/, '')}`,
    failureText,
  })
}

/** Without a month, an answer is about all time. */
export const monthQuery = (month: MonthKey | null) =>
  month === null ? '' : `?month=${encodeURIComponent(month)}`

export function getMyReferral(): Promise<MyReferral> {
  logInfo('[referrals] getMyReferral')
  const failureText = i18n.t('referralsScreen.failed.link')
  return referralRequest('/me', myReferral, { failureText })
}

/**
 * A taken code is an expected outcome and is returned as a value, so the caller can explain it
 * beside the field. Other failures are thrown.
 */
type CodeResult = { ok: true; referral: MyReferral } | { ok: false; reason: 'taken' }

export async function setMyReferralCode(code: string): Promise<CodeResult> {
  logInfo('[referrals] setMyReferralCode')
  const request = { failureText: i18n.t('account.referral.codeSaveFailed'), body: { code } }
  try {
    // Awaited inside the `try`; otherwise a refusal would bypass the `catch`.
    return { ok: true, referral: await referralRequest('/me/code', myReferral, request) }
  } catch (failure) {
    // Just a refusal with status 409 means taken. A 500 or a lost connection is thrown again
    // unchanged.
    const isTaken = failure instanceof RefusedError && failure.status === 409
    if (isTaken) return { ok: false, reason: 'taken' }
    throw failure
  }
}

/**
 * The month goes into the path through `monthQuery`; null adds nothing, and the answer then covers
 * all time.
 */
export function getMyConversions(month: MonthKey | null): Promise<ReferralConversions> {
  logInfo('[referrals] getMyConversions')
  const path = `/me/conversions${monthQuery(month)}`
  const failureText = i18n.t('referralsScreen.failed.sales')
  return referralRequest(path, referralConversions, { failureText })
}

export function getMyReferees(): Promise<Referees> {
  logInfo('[referrals] getMyReferees')
  const failureText = i18n.t('referralsScreen.failed.referees')
  return referralRequest('/me/referees', referees, { failureText })
}

/** False when no other user has this code. */
export async function claimReferral(code: string): Promise<boolean> {
  logInfo('[referrals] claimReferral')
  const request = { failureText: i18n.t('referralsScreen.claim.failed'), body: { code } }
  // `claimed: false` is an ordinary answer and doesn't throw, so callers have to look at the
  // result as well as catch failures.
  return (await referralRequest('/claim', z.object({ claimed: flag }), request)).claimed
}

/**
 * No prefix of the keys for conversions or referees, so invalidating it leaves those lists alone.
 */
export const myReferralQueryKey = ['referrals', 'me']

export const myReferralQuery = queryOptions({
  queryKey: myReferralQueryKey,
  queryFn: getMyReferral,
  staleTime: 300_000,
})

/**
 * The month is in both the key and the request. They must stay in step, or one month's sales would
 * be cached under another.
 */
export const referralConversionsQuery = (month: MonthKey | null) =>
  queryOptions({
    queryKey: ['referrals', 'conversions', month ?? 'all'],
    queryFn: () => getMyConversions(month),
    staleTime: 60_000,
  })

export const refereesQuery = queryOptions({
  queryKey: ['referrals', 'referees'],
  queryFn: getMyReferees,
  staleTime: 60_000,
})
