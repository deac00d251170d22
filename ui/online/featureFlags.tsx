/*
 * Fetches the feature flags and hands them to the components below a provider through a context.
 * fetchFeatureFlags logs a failure and then throws, whether the request, the status or the reading
 * of the answer went wrong. The provider drops that error, so the screens keep the empty object
 * they started with.
 */
import { createContext, type ReactNode, useEffect, useState } from 'react'
import { z } from 'zod'
import { type FeatureFlags, featureFlags } from '../../common/online'
import { describeError, logError, logInfo } from '../client/logging'
import { answerOf, fetchService } from './serviceRequest'

/** Empty until the answer arrives, after a failure and while signed out. */
export const FeatureFlagsContext = createContext<FeatureFlags>({})

export async function fetchFeatureFlags(): Promise<FeatureFlags> {
  const response = await fetchService('/server/feature-flags').catch((cause) => {
    const reason = describeError(cause)
    logError(`[feature-flags] fetch failed: ${reason}`)
    throw new Error(`Failed to reach feature-flags endpoint: ${reason}`, { cause })
  })
  // fetch resolves for an error status too, so a 500 passes the catch above and has to be turned
  // into an error here.
  if (!response.ok) {
    logError(`[feature-flags] fetch non-ok status=${response.status}`)
    throw new Error(`Feature-flags fetch failed (status ${response.status})`)
  }
  try {
    const { flags } = await answerOf(response, z.object({ flags: featureFlags }))
    logInfo(`[feature-flags] loaded ${Object.keys(flags).length} flag(s)`)
    return flags
  } catch (error) {
    logError(`[feature-flags] fetch failed: ${describeError(error)}`)
    throw error
  }
}

/** Stands around the signed-in screens, so that the flags are fetched once each sign-in. */
export function FeatureFlagsProvider({ children }: { children: ReactNode }) {
  const [flags, setFlags] = useState<FeatureFlags>({})
  useEffect(() => {
    // The empty handler keeps a failure, which is logged by then, from becoming an unhandled
    // rejection.
    fetchFeatureFlags().then(setFlags, () => {})
  }, [])
  return <FeatureFlagsContext value={flags}>{children}</FeatureFlagsContext>
}
