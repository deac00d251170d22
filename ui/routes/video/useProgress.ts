/*
 * Turns the states of the batch and the media pools into one label and a percentage, first for
 * preparing clips, then for rendering videos.
 */
import { useTranslation } from 'react-i18next'
import { isPreparing, useBatch, useMediaPool } from './videoWorkflow'

/** How far the batch is that runs. */
export function useProgress() {
  const { t } = useTranslation()
  const preparing = useBatch(isPreparing)
  const rendered = useBatch(({ context }) => context.progress)
  const draining = useMediaPool((context) => context.drainingItems)
  const pools = useMediaPool((context) => context.pools)
  const left = Object.values(pools)
    .flat()
    .filter(({ normalizeStatus }) => normalizeStatus === 'normalizing').length
  // With 5 draining items and 2 still normalizing, 3 of 5 are done: 60 percent.
  const { current, total } = preparing
    ? { current: draining.length - left, total: draining.length }
    : rendered
  const label = !preparing
    ? t('workflow.renderingProgress', { current, total })
    : total === 0
      ? t('processing.normalizing')
      : t('processing.normalizingProgress', { current, total })
  // A total of 0 is divided by 1, giving 0 and not NaN.
  return { label, percent: (current / Math.max(1, total)) * 100 }
}
