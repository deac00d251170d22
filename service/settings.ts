import { Hono } from 'hono'

export interface SettingsState {
  appConfig: {
    communityUrl?: string
    zaloGroupUrl?: string
    phone?: string
    tutorialSeen?: boolean
  }
  /** A flag is on when its value is truthy. */
  featureFlags: Record<string, unknown>
}

/** What changes the application without a new version. */
export const settings = (state: SettingsState) =>
  new Hono()
    .get('/app/config', (c) => c.json(state.appConfig))
    .get('/feature-flags', (c) => c.json({ flags: state.featureFlags }))
