/*
 * Shows a warning that lists the sections still without a usable clip, and under it the settings
 * for combining clips. The warning follows the media pools, so it changes as clips come and go.
 * The tolerance presets are handed to the combine settings as an element; they read the chosen
 * value from the batch and send a new one back to it.
 */
import { TriangleAlert } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { Alert, AlertDescription, AlertTitle } from '../../../kit/content/Alert'
import { PresetToggleGroup } from '../../../kit/controls/PresetToggleGroup'
import { selectEstimatable } from '../work/pools'
import { CombineSettings } from '../workflow/CombineSettings'
import { GENERATOR_SECTIONS } from '../workflow/sections'
import { useBatch, useMediaPool, useVideoWorkflow } from '../workflow/videoWorkflow'

/** The settings of the next batch, below what it still lacks. */
export const GeneratorSettings = () => (
  <>
    <MissingParts />
    <CombineSettings toleranceChoices={<ToleranceChoices />} />
  </>
)

function MissingParts() {
  const { t } = useTranslation()
  const pools = useMediaPool((context) => context.pools)
  const clips = selectEstimatable(pools)
  // Counts what the selector leaves, not the raw pool, so a section whose clips are all filtered
  // out is listed too. Voice-overs don't matter here.
  const missing = GENERATOR_SECTIONS.filter(({ video }) => clips[video].length === 0)
  if (missing.length === 0) return null
  return (
    <Alert variant="warning" role="note">
      <TriangleAlert aria-hidden />
      <AlertTitle>{t('review.incompleteTitle')}</AlertTitle>
      <AlertDescription>
        <ul className="list-disc ps-4">
          {missing.map(({ key }) => (
            <li key={key}>{`${t(`sections.${key}.label`)} - ${t('import.missingVideo')}`}</li>
          ))}
        </ul>
      </AlertDescription>
    </Alert>
  )
}

function ToleranceChoices() {
  const { t } = useTranslation()
  const { batchRef } = useVideoWorkflow()
  return (
    <PresetToggleGroup
      aria-label={t('review.durationTolerance')}
      value={useBatch(({ context }) => context.settings.tolerance)}
      presets={[
        { value: 1, label: t('refactor.tolerance.strict') },
        { value: 2, label: t('refactor.tolerance.normal') },
        { value: 5, label: t('refactor.tolerance.loose') },
      ]}
      onSelect={(tolerance) => batchRef.send({ type: 'SET', change: { tolerance } })}
    />
  )
}
