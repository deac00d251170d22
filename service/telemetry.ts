/*
 * Takes events and usage pings from a signed-in user, checks their shape and keeps the latest of
 * them on that user's account. A third route tells the client where its reports go, which is an
 * address at the same origin that it asked.
 */
import { Hono } from 'hono'
import { z } from 'zod'
import { number, record, text } from '../common/checks'
import type { TelemetryEvent, UsagePing } from '../common/online'
import type { RemoteTelemetryConfig } from '../common/telemetry'
import { bodyOf } from './body'
import type { SignedIn } from './session'

/** The latest ones last. */
export interface TelemetryState {
  telemetryEvents: TelemetryEvent[]
  usagePings: UsagePing[]
}

/**
 * Holds for each of the two lists separately.
 */
const MOST_KEPT = 500

const event = z.object({
  event: text,
  props: record<Record<string, unknown>>().optional(),
  appVersion: text.optional(),
})

const ping = z.object({
  sessionId: text,
  sessionStartedAt: text,
  sessionSeconds: number,
  usageDelta: number,
  deviceId: text,
  deviceName: text,
  platform: text,
  osName: text,
  osVersion: text,
  appVersion: text,
  theme: text.optional(),
  screens: z.array(z.object({ screen: text, seconds: number, visits: number })),
})

export const telemetry = new Hono<SignedIn<TelemetryState>>()
  .post('/event', async (c) => {
    const sent = await bodyOf(c, event)
    const { account } = c.var
    // The list is read after the body has been awaited, so nothing that another request adds
    // meanwhile is overwritten. With 500 kept, the 501st pushes out the oldest, at the front.
    account.telemetryEvents = [...account.telemetryEvents, sent].slice(-MOST_KEPT)
    return c.json({})
  })
  .post('/ping', async (c) => {
    const sent = await bodyOf(c, ping)
    const { account } = c.var
    account.usagePings = [...account.usagePings, sent].slice(-MOST_KEPT)
    return c.json({})
  })
  .get('/config', (c) =>
    c.json<RemoteTelemetryConfig>({
      posthogKey: 'this-computer',
      posthogHost: new URL('/reports', c.req.url).href,
    }),
  )
