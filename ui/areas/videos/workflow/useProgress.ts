import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { onHostEvent } from '../../../client/ipcClient'
import { countNormalized, isUnderWay } from '../work/pools'
import { isPreparing, useBatch, useMediaPool } from './videoWorkflow'

/** Joining the clips takes little beside encoding them. */
const PREPARATION_PERCENT = 80

/** How far the batch is that runs. */
export function useProgress() {
  const { t } = useTranslation()
  const preparing = useBatch(isPreparing)
  const { clips = [], specs = [] } = useBatch(({ context }) => context.plan) ?? {}
  const completed = useBatch(({ context }) => context.completedCount)
  const pools = useMediaPool((context) => context.pools)
  const shares = useClipShares()
  if (!preparing) {
    const joined = completed / Math.max(1, specs.length)
    return {
      part: 'joining',
      step: t('workflow.phaseRender'),
      percent: PREPARATION_PERCENT + joined * (100 - PREPARATION_PERCENT),
    }
  }
  const total = clips.length
  const current = countNormalized(pools, clips)
  const partly = clips.reduce(
    (sum, { id }) => sum + (isUnderWay(pools, id) ? (shares[id] ?? 0) : 0),
    0,
  )
  const count = total > 0 ? ` ${t('processing.normalizingProgress', { current, total })}` : ''
  return {
    part: 'preparing',
    step: t('processing.normalizing') + count,
    percent: ((current + partly) / Math.max(1, total)) * PREPARATION_PERCENT,
  }
}

/** How much of each clip is encoded that the host is at work on, from 0 to 1, by the clips' ids. */
function useClipShares() {
  const [shares, setShares] = useState<Record<string, number>>({})
  useEffect(
    () =>
      onHostEvent('ffmpeg:progress', ({ task_id, percent }) =>
        setShares((known) => ({ ...known, [task_id]: percent / 100 })),
      ),
    [],
  )
  return shares
}
