import { Hono } from 'hono'
import type { AppConfig, FeatureFlags } from '../common/online'

export interface AppConfigState {
  appConfig: Partial<AppConfig>
  featureFlags: FeatureFlags
}

/** What changes the application without a new version. */
export const appConfig = (state: AppConfigState) =>
  new Hono()
    .get('/app/config', (c) => c.json(state.appConfig))
    .get('/feature-flags', (c) => c.json({ flags: state.featureFlags }))
