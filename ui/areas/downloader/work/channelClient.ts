import { infiniteQueryOptions, keepPreviousData } from '@tanstack/react-query'
import type { z } from 'zod'
import { tiktokUser, tiktokVideoPage } from '../../../../common/downloader'
import { logInfo, reportError } from '../../../client/logging'
import { i18n } from '../../../i18n/i18n'
import { fetchServiceJson, LONGEST_WAIT_MS, RefusedError } from '../../../online/serviceRequest'

/** As many as the screen shows at once. */
export const VIDEOS_PER_PAGE = 30

/** Each has answers of its own. The name is null where what was typed can be none. */
export interface Lookup {
  name: string | null
  id: string
}

const FIRST_CURSOR = '0'

/** A channel with its videos, as many pages as were asked for. */
export const channelQuery = (lookup: Lookup | null) =>
  infiniteQueryOptions({
    queryKey: ['tiktok-channel', lookup],
    queryFn: ({ pageParam, signal }) => fetchPage(lookup?.name ?? null, pageParam, signal),
    initialPageParam: FIRST_CURSOR,
    getNextPageParam: ({ cursor, hasMore }) => (hasMore ? cursor : null),
    enabled: lookup !== null,
    placeholderData: keepPreviousData,
    // It stays as it was looked up, also while the user is in another tool, or when a further page has failed.
    staleTime: ({ state }) => (state.data ? 'static' : 0),
    gcTime: Number.POSITIVE_INFINITY,
    retry: false,
  })

export const NOT_FOUND = 404

async function fetchPage(name: string | null, cursor: string, signal: AbortSignal) {
  if (name === null)
    throw new RefusedError('This is no name of a channel.', { status: NOT_FOUND, body: '' })
  const isFirst = cursor === FIRST_CURSOR
  const path = `/server/tiktok/user/${encodeURIComponent(name)}`
  const query = new URLSearchParams({ cursor, count: String(VIDEOS_PER_PAGE) })
  try {
    const [user, page] = await Promise.all([
      isFirst ? ask(path, tiktokUser, signal) : undefined,
      ask(`${path}/videos?${query}`, tiktokVideoPage, signal),
    ])
    return { user, ...page }
  } catch (error) {
    const failed = isFirst ? 'resolve_failed' : 'load_more_failed'
    if (!signal.aborted) reportError(`tiktok_downloader_${failed}`, error)
    throw error
  }
}

/** A failure is in the log when it rejects. */
function ask<Answer>(path: string, form: z.ZodType<Answer>, signal: AbortSignal) {
  logInfo(`[tiktok-api] GET ${path}`)
  return fetchServiceJson(path, form, {
    headers: { 'Accept-Language': i18n.language },
    signal: AbortSignal.any([signal, AbortSignal.timeout(LONGEST_WAIT_MS)]),
    logLabel: '[tiktok-api]',
    failureText: 'Không gọi được server. Thử lại sau.',
  })
}
