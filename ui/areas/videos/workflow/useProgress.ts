import { useTranslation } from 'react-i18next'
import { countNormalized } from '../pools'
import { isPreparing, useBatch, useMediaPool } from './videoWorkflow'

/** How far the batch is that runs. */
export function useProgress() {
  const { t } = useTranslation()
  const preparing = useBatch(isPreparing)
  const { clips = [], specs = [] } = useBatch(({ context }) => context.plan) ?? {}
  const completed = useBatch(({ context }) => context.completedCount)
  const pools = useMediaPool((context) => context.pools)
  const { current, total } = preparing
    ? { current: countNormalized(pools, clips), total: clips.length }
    : { current: completed, total: specs.length }
  const label = !preparing
    ? t('workflow.renderingProgress', { current, total })
    : total === 0
      ? t('processing.normalizing')
      : t('processing.normalizingProgress', { current, total })
  return { label, percent: (current / Math.max(1, total)) * 100 }
}
