/*
 * Edits the batch settings that decide the length and the sound of the videos. Whether the pools
 * hold any voice-over chooses the fields: with one, the user sets a tolerance, and without one,
 * the seconds of the sections. No field keeps a value of its own. Each sends a `SET` event with
 * just the setting that changed, and the batch's new context brings the value back to the screen.
 */
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { TOLERANCE_SECONDS } from '../../../../common/videos'
import { cn } from '../../../kit/cn'
import { Label } from '../../../kit/controls/Label'
import { NumberStepper } from '../../../kit/controls/NumberStepper'
import { SettingField } from '../../../kit/controls/SettingField'
import { Switch } from '../../../kit/controls/Switch'
import { AudioMixField } from './AudioMixField'
import { hasAnyAudio } from './limitReason'
import { SectionSecondsField } from './SectionSecondsField'
import { useBatch, useMediaPool, useVideoWorkflow } from './videoWorkflow'
import { useVideoWorkflowTexts } from './videoWorkflowTexts'

/** How long the videos are, and what is heard in them. */
export function CombineSettings({ toleranceChoices }: { toleranceChoices?: ReactNode }) {
  const { batchRef } = useVideoWorkflow()
  const pools = useMediaPool((context) => context.pools)
  const settings = useBatch(({ context }) => context.settings)
  // Follows the pools live, so adding the first voice-over or removing the last one swaps the
  // length field at once. The volume mix needs both a voice-over and the clips' own sound; with
  // either missing there is nothing to balance.
  const hasAudio = hasAnyAudio(pools)
  return (
    <>
      {hasAudio ? (
        <ToleranceField>{toleranceChoices}</ToleranceField>
      ) : (
        <SectionSecondsField
          value={settings.sectionDurations}
          onChange={(sectionDurations) =>
            batchRef.send({ type: 'SET', change: { sectionDurations } })
          }
        />
      )}
      <KeepAudioField hasVoice={hasAudio} />
      {settings.keepAudio && hasAudio && (
        <AudioMixField
          idPrefix="workflow"
          pools={pools}
          value={settings.audioVolumes}
          onChange={(audioVolumes) => batchRef.send({ type: 'SET', change: { audioVolumes } })}
        />
      )}
    </>
  )
}

/** Without voice-overs, the clips' own sound is all that there is to hear. */
function KeepAudioField({ hasVoice }: { hasVoice: boolean }) {
  const { t } = useTranslation()
  const texts = useVideoWorkflowTexts()
  const { batchRef } = useVideoWorkflow()
  // While this is off, a line below the switch tells the effect, and the switch points to that
  // line only while it exists. With a voice-over the line is a quiet hint; without one it is a
  // warning, as the videos would be silent.
  const keepAudio = useBatch(({ context }) => context.settings.keepAudio)
  return (
    <div className="grid grid-cols-[1fr_auto] gap-x-4 gap-y-1">
      <Label htmlFor="workflow-keep-audio">{t('import.keepAudio')}</Label>
      <Switch
        id="workflow-keep-audio"
        aria-describedby={keepAudio ? undefined : 'workflow-keep-audio-effect'}
        checked={keepAudio}
        onCheckedChange={(keepAudio) => batchRef.send({ type: 'SET', change: { keepAudio } })}
      />
      {!keepAudio && (
        <p
          id="workflow-keep-audio-effect"
          className={cn(
            'col-span-2 text-xs',
            hasVoice ? 'text-muted-foreground' : 'text-warning-foreground',
          )}
        >
          {hasVoice ? t('import.keepAudioHint') : texts.silent}
        </p>
      )}
    </div>
  )
}

/**
 * Shown only when there are voice-overs. The children are further choices that a caller may place
 * under the stepper; without them the stepper stands alone.
 */
function ToleranceField({ children }: { children: ReactNode }) {
  const { t } = useTranslation()
  const { batchRef } = useVideoWorkflow()
  // Read here and not handed down by the parent, so the field and the event it sends deal with the
  // same setting in the batch.
  const tolerance = useBatch(({ context }) => context.settings.tolerance)
  return (
    <SettingField
      label={t('review.durationTolerance')}
      hint={`${t('refactor.tolerance.hint')} ${t('workflow.toleranceSuggest')}`}
      example={t('refactor.tolerance.example')}
    >
      <NumberStepper
        aria-label={t('review.durationTolerance')}
        value={tolerance}
        onChange={(value) => batchRef.send({ type: 'SET', change: { tolerance: value } })}
        {...TOLERANCE_SECONDS}
      />
      {children}
    </SettingField>
  )
}
