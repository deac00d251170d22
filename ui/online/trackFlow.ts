import { trackEvent } from './trackEvent'

type Flow = 'video' | 'voice' | 'title' | 'scene' | 'tiktok_upload' | 'tiktok_download'
type FlowOutcome = 'completed' | 'failed' | 'abandoned'
type Props = Record<string, unknown>

const startedAt = new Map<Flow, number>()

/** Counts how a longer piece of work goes, from its start to its end. */
export function trackFlowStart(flow: Flow, props?: Props): void {
  startedAt.set(flow, Date.now())
  trackEvent(`${flow}_started`, props)
}

export function trackFlowEnd(
  flow: Flow,
  outcome: FlowOutcome,
  props?: Props,
  { keepRunning = false } = {},
): void {
  const duration = durationOf(flow)
  if (!keepRunning) startedAt.delete(flow)
  // Each video that was split has been counted by `trackSceneSplit`.
  if (flow === 'scene' && outcome === 'completed') return
  trackEvent(`${flow}_${outcome}`, { ...duration, ...props })
}

/** Of one part of a flow that goes on. */
export const trackFlowCheckpoint = (flow: Flow, outcome: FlowOutcome, props?: Props): void =>
  trackFlowEnd(flow, outcome, props, { keepRunning: true })

/** For work that goes on after a restart. */
export function ensureFlowStarted(flow: Flow): void {
  if (!startedAt.has(flow)) startedAt.set(flow, Date.now())
}

export function discardFlow(flow: Flow): void {
  startedAt.delete(flow)
}

export function trackSceneSplit(clips: number): void {
  if (clips > 0) trackEvent('scene_split_completed', { clips, ...durationOf('scene') })
}

/** The application ends, or the user signs out. */
export function abandonAllFlows(): void {
  for (const flow of startedAt.keys()) {
    trackEvent(`${flow}_abandoned`, { ...durationOf(flow), via: 'quit' }, true)
  }
  startedAt.clear()
}

function durationOf(flow: Flow): { seconds?: number } {
  const start = startedAt.get(flow)
  if (start === undefined) return {}
  return { seconds: Math.max(0, Math.round((Date.now() - start) / 1000)) }
}
