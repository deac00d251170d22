import { Hono } from 'hono'

export interface TelemetryState {
  telemetryEvents: { event: string; props?: Record<string, unknown> }[]
}

export const telemetry = (state: TelemetryState) =>
  new Hono().post('/event', async (c) => {
    state.telemetryEvents = [...state.telemetryEvents, await c.req.json()]
    return c.json({})
  })
