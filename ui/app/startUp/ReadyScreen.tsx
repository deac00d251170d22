import { Outlet } from '@tanstack/react-router'
import { UnfinishedBackups } from '../../drive/UnfinishedBackups'
import { FeatureFlagsProvider } from '../../online/featureFlags'
import { PushBridge } from './PushBridge'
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
