import { trackEvent } from './trackEvent'

type Flow = 'video' | 'voice' | 'title' | 'scene' | 'tiktok_upload' | 'tiktok_download'
type FlowOutcome = 'completed' | 'failed' | 'abandoned'

const startedAt = new Map<Flow, number>()

/** Counts how a longer piece of work goes, from its start to its end. */
export function trackFlowStart(flow: Flow, props: Record<string, unknown>): void {
  startedAt.set(flow, Date.now())
  trackEvent(`${flow}_started`, props)
}

export function trackFlowEnd(
  flow: Flow,
  outcome: FlowOutcome,
  props: Record<string, unknown>,
): void {
  const start = startedAt.get(flow)
  startedAt.delete(flow)
  const seconds = start && Math.max(0, Math.round((Date.now() - start) / 1000))
  trackEvent(`${flow}_${outcome}`, { ...(seconds !== undefined && { seconds }), ...props })
}
