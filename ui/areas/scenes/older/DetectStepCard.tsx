/*
 * Starts and cancels the detection of scene cuts for the videos in the store, and sets how it is
 * done. The card keeps no state of its own: `detections`, `run` and the threshold come from the
 * store, and each button calls one of its actions. While detections are listed, the main button
 * shows their progress and a second one cancels them.
 */
import { ChevronDown, Settings, WandSparkles } from 'lucide-react'
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { Collapsible, CollapsiblePanel, CollapsibleTrigger } from '../../../kit/content/Collapsible'
import { Button } from '../../../kit/controls/Button'
import { PresetToggleGroup } from '../../../kit/controls/PresetToggleGroup'
import { SettingField } from '../../../kit/controls/SettingField'
import { Spinner } from '../../../kit/controls/Spinner'
import { SoftChangesField } from '../editor/SoftChangesField'
import type { Detections } from '../work/sceneVideo'
import { useSceneDetectorStore } from '../work/sceneWork'
import { planScenes } from '../workflow/sceneWorkflow'
import { StepCard } from './StepCard'

/**
 * A threshold counts as one of these when it is exactly equal, so the numbers here are both what
 * is stored and what is looked up.
 */
const DETECT_PRESETS = [
  { key: 'presetFewer', value: 0.7 },
  { key: 'presetNormal', value: 0.5 },
  { key: 'presetMore', value: 0.3 },
] as const

/** Cuts all videos where their pictures change. `steps` takes that back. */
export function DetectStepCard({ steps }: { steps: ReactNode }) {
  const { t } = useTranslation()
  const { state, actions } = useSceneDetectorStore()
  const { videos, detections, run } = state
  const isDetecting = detections.size > 0
  // Once there are scenes to save or already saved, the button turns to an outline, since
  // detecting is then no longer the next step.
  const { due, done } = planScenes(state)
  // One video without a fault is enough. Detection and export exclude each other here: neither may
  // be going on when a detection starts.
  const canDetect = videos.some(({ fault }) => !fault) && !isDetecting && run === null
  return (
    <StepCard
      step={2}
      title={t('sceneDetector.detectStepTitle')}
      hint={t('sceneDetector.detectStepHint')}
      action={steps}
    >
      <div className="flex gap-2">
        <Button
          variant={due.length + done.length > 0 ? 'outline' : 'default'}
          className="grow"
          disabled={!canDetect}
          onClick={actions.handleDetect}
        >
          {isDetecting ? <Spinner /> : <WandSparkles />}
          {isDetecting
            ? t('sceneDetector.detectingProgress', progressOf(detections))
            : t('sceneDetector.detect')}
        </Button>
        {isDetecting && (
          <Button
            variant="outline"
            disabled={[...detections.values()].every(({ isCancelled }) => isCancelled)}
            onClick={() => {
              // Cancelled detections can stay in the map for a while, marked `isCancelled`. The
              // button is disabled once all of them are marked, and the card counts as detecting
              // until the map is empty.
              for (const path of detections.keys()) actions.handleCancelDetection(path)
            }}
          >
            {t('editWorkflow.cancel')}
          </Button>
        )}
      </div>
      <AdvancedSettings />
    </StepCard>
  )
}

function progressOf(detections: Detections) {
  const begun = [...detections.values()].filter(({ stage }) => stage !== 'waiting')
  // With five detections of which two have left the waiting stage, this gives 2 of 5. While all
  // five still wait it gives 1 of 5, so that the count does not start at 0.
  return { current: Math.max(1, begun.length), total: detections.size }
}

function AdvancedSettings() {
  const { t } = useTranslation()
  const { state, actions } = useSceneDetectorStore()
  // Undefined for a threshold that is not a preset. No preset is then shown as chosen, and the
  // hint falls back to that of `presetNormal`.
  const chosen = DETECT_PRESETS.find(({ value }) => value === state.threshold)
  return (
    <Collapsible>
      <CollapsibleTrigger className="group flex items-center gap-2 rounded-lg py-1 text-muted-foreground text-sm">
        <Settings aria-hidden className="size-4" />
        {t('sceneDetector.advancedSettings')}
        <ChevronDown
          aria-hidden
          className="size-4 transition-transform group-data-panel-open:rotate-180"
        />
      </CollapsibleTrigger>
      <CollapsiblePanel>
        <div className="grid gap-4 pt-3">
          <SettingField
            label={t('sceneDetector.sceneCountLabel')}
            hint={t(`sceneDetector.${chosen?.key ?? 'presetNormal'}Desc`)}
          >
            <PresetToggleGroup
              value={chosen?.value ?? null}
              presets={DETECT_PRESETS.map(({ key, value }) => ({
                value,
                label: t(`sceneDetector.${key}`),
              }))}
              onSelect={actions.handleThresholdChange}
            />
          </SettingField>
          <SoftChangesField />
        </div>
      </CollapsiblePanel>
    </Collapsible>
  )
}
