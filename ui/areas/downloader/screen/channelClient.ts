/*
 * Asks the application's service for a TikTok channel's user and for one page of its videos at a
 * time. Both requests share one path for the channel and go out through one function, which ties
 * the caller's signal to a time limit, so that whichever ends first aborts the request.
 */
import type { z } from 'zod'
import { tiktokUser, tiktokVideoPage } from '../../../../common/downloader'
import { logInfo } from '../../../client/logging'
import { fetchServiceJson, LONGEST_WAIT_MS } from '../../../online/serviceRequest'

/** As many as the screen shows at once. */
export const VIDEOS_PER_PAGE = 30

/** A failure is in the log when it rejects. */
function ask<Answer>(path: string, form: z.ZodType<Answer>, signal: AbortSignal) {
  logInfo(`[tiktok-api] GET ${path}`)
  return fetchServiceJson(path, form, {
    signal: AbortSignal.any([signal, AbortSignal.timeout(LONGEST_WAIT_MS)]),
    logLabel: '[tiktok-api]',
    failureText: 'Không gọi được server. Thử lại sau.',
  })
}

/**
 * Encoded so that the name stays one segment of the path: "a?b" becomes "a%3Fb".
 */
const pathOf = (name: string) => `/server/tiktok/user/${encodeURIComponent(name)}`

export const fetchTikTokUser = (name: string, signal: AbortSignal) =>
  ask(pathOf(name), tiktokUser, signal)

export function fetchTikTokVideos(name: string, cursor: string, signal: AbortSignal) {
  const query = new URLSearchParams({ cursor, count: String(VIDEOS_PER_PAGE) })
  return ask(`${pathOf(name)}/videos?${query}`, tiktokVideoPage, signal)
}
