/*
 * Ties telemetry to a component's life: mounting starts it with the router and syncs its
 * configuration, and unmounting or a new router stops it.
 */
import { useRouter } from '@tanstack/react-router'
import { useEffect } from 'react'
import { startTelemetry, stopTelemetry } from '../../online/telemetry'
import { syncTelemetryConfig } from '../../online/telemetryRequests'

/** Draws nothing. Telemetry runs while it is there. */
export function TelemetryStarter() {
  const router = useRouter()
  useEffect(() => {
    startTelemetry(router)
    syncTelemetryConfig()
    return stopTelemetry
  }, [router])
  return null
}
