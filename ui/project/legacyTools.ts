import { useEffect, useState } from 'react'
import { z } from 'zod'
import { recall, remember } from '../kit/remember'
import { useSignedIn } from '../online/signedIn'
import { ProjectsContext } from './projectsMachine'

const HOUR_MS = 3_600_000
const DAY_MS = 24 * HOUR_MS
const CLOSES_AT = new Date(2026, 9, 15).getTime()
const SINCE_KEY = 'quorvane:legacy-tools-since'

/** The workflow that takes the place of each retired tool. */
export const legacyToolReplacement: Record<string, string> = {
  'video-generator': 'video-workflow',
  'auto-thumbnail': 'title-workflow',
  'tiktok-uploader': 'tiktok-workflow',
  'voice-generator': 'voice-workflow',
  'scene-detector': 'scene-workflow',
}

export const isLegacyTool = (id: string): boolean => Object.hasOwn(legacyToolReplacement, id)

export interface LegacyToolsWindow {
  /** The retired tools may still be used. */
  available: boolean
  /** Milliseconds since the epoch. */
  closesAt: number
}

/** Until the closing day the retired tools stay with those who may have used them before. */
export function useLegacyToolsWindow(): LegacyToolsWindow {
  const now = useClockUntil(CLOSES_AT)
  const userSince = useSignedIn().user?.createdAt ?? null
  const projects = ProjectsContext.useSelector(({ context }) => context.projectList)
  const cutoff = firstEvaluation(now) - DAY_MS
  const available =
    now < CLOSES_AT &&
    (userSince === null || userSince < cutoff) &&
    projects.some(({ createdAt }) => createdAt < cutoff)
  return { available, closesAt: CLOSES_AT }
}

/** Moves on at least every hour, and right after `end` for the last time. */
function useClockUntil(end: number): number {
  const [now, setNow] = useState(Date.now)
  useEffect(() => {
    if (now >= end) return
    const timer = setTimeout(() => setNow(Date.now()), Math.min(end - now, HOUR_MS) + 1000)
    return () => clearTimeout(timer)
  }, [now, end])
  return now
}

/** When this machine first asked whether the retired tools are still offered. */
function firstEvaluation(now: number): number {
  const since = recall(SINCE_KEY, z.coerce.number().positive().catch(now))
  if (since === now) remember(SINCE_KEY, String(now))
  return since
}
