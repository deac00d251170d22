/*
 * Fetches the app's settings from the service and wraps the fetch as a query whose result stays
 * fresh and cached for the whole run. A failed load is not retried.
 */
import { queryOptions } from '@tanstack/react-query'
import { type AppConfig, appConfig } from '../../common/online'
import { answerOf, fetchService } from './serviceRequest'
import { getSessionToken } from './session'

/**
 * Rejects without a request when there is no token, and also on a status that isn't ok or a body
 * that answerOf can't accept.
 */
export async function fetchAppConfig(): Promise<AppConfig> {
  if (!getSessionToken()) throw new Error('app-config: chưa có phiên')
  const response = await fetchService('/server/app/config')
  if (!response.ok) throw new Error(`app-config: server trả ${response.status}`)
  return answerOf(response, appConfig).catch((cause) => {
    throw new Error('app-config: thân phản hồi không phải đối tượng', { cause })
  })
}

export const appConfigQueryKey = ['app-config']

/** Loaded once a run, also when no screen has shown it for a while. */
export const appConfigQuery = queryOptions({
  queryKey: appConfigQueryKey,
  queryFn: fetchAppConfig,
  staleTime: Number.POSITIVE_INFINITY,
  gcTime: Number.POSITIVE_INFINITY,
  retry: false,
})
