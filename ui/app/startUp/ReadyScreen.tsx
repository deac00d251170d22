import { Outlet } from '@tanstack/react-router'
import { UnfinishedBackups } from '../../areas/drive/UnfinishedBackups'
import { FeatureFlagsProvider } from '../../online/featureFlags'
import { PushBridge } from '../../areas/notifications/PushBridge'
import { TelemetryStarter } from './TelemetryStarter'

/** What the address names. It lives exactly as long as somebody is signed in. */
export const ReadyScreen = () => (
  <FeatureFlagsProvider>
    <TelemetryStarter />
    <PushBridge />
    <UnfinishedBackups />
    <Outlet />
  </FeatureFlagsProvider>
)
