import { queryOptions } from '@tanstack/react-query'
import { textOr } from '../../common/configValues'
import type { AppConfig } from '../../common/online'
import { fetchService } from './serviceRequest'
import { getSessionToken } from './session'

export async function fetchAppConfig(): Promise<AppConfig> {
  if (!getSessionToken()) throw new Error('app-config: chưa có phiên')
  const response = await fetchService('/server/app/config')
  if (!response.ok) throw new Error(`app-config: server trả ${response.status}`)
  const answer: unknown = await response.json()
  if (typeof answer !== 'object' || answer === null) {
    throw new Error('app-config: thân phản hồi không phải đối tượng')
  }
  const { communityUrl, zaloGroupUrl, phone, tutorialSeen } = answer as Record<string, unknown>
  return {
    communityUrl: textOr(communityUrl, null),
    zaloGroupUrl: textOr(zaloGroupUrl, null),
    phone: textOr(phone, null),
    tutorialSeen: tutorialSeen === true,
  }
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
