import type { StopReason } from './media'

/** The pools of each section, in the order of every walk over them: `v…` video, `a…` voice-over. */
export const POOL_KEYS = ['vOpen', 'vBody', 'vEnd', 'aOpen', 'aBody', 'aEnd'] as const
export type PoolKey = (typeof POOL_KEYS)[number]

/** One of the user's files in a pool. */
export interface PoolItem {
  /** Also names the normalised copy. */
  id: string
  originalPath: string
  fileName: string
  previewUrl: string
  isSelected: boolean
  normalizeStatus: 'pending' | 'normalizing' | 'done' | 'error'
  /** In seconds; absent until the file was probed. */
  duration?: number
  normalizedPath?: string
  /** One of the codes that the page knows, or the host's own text. */
  normalizeError?: string
}

export type MediaPools = Record<PoolKey, PoolItem[]>

/** The record of a project's last batch run. */
export interface WorkflowState {
  id: string
  stage: 'idle' | 'processing' | 'complete' | 'error'
  timestamp: number
  /** In seconds. */
  tolerance: number
  totalRequestedCount: number
  completedCount: number
  lastError?: string
}

/** How many distinct videos the pools allow. */
export interface MaxVideosEstimate {
  /** The number of distinct voice-overs. */
  max_audio: number
  max_video: number
  /** Null when the planner found as many videos as it looks for. */
  stop_reason: StopReason | null
}
