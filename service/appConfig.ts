/*
 * Serves the configuration and the feature flags of the signed-in account, which it reads from
 * `c.var.account` at each request.
 */
import { Hono } from 'hono'
import type { AppConfig, FeatureFlags } from '../common/online'
import type { SignedIn } from './session'

export interface AppConfigState {
  appConfig: Partial<AppConfig>
  featureFlags: FeatureFlags
}

/** What changes the application without a new version. */
export const appConfig = new Hono<SignedIn<AppConfigState>>()
  .get('/app/config', (c) => c.json(c.var.account.appConfig))
  .get('/feature-flags', (c) => c.json({ flags: c.var.account.featureFlags }))
