import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { TOLERANCE_SECONDS } from '../../../../common/videos'
import { Label } from '../../../kit/controls/Label'
import { NumberStepper } from '../../../kit/controls/NumberStepper'
import { SettingField } from '../../../kit/controls/SettingField'
import { Switch } from '../../../kit/controls/Switch'
import { AudioMixField } from './AudioMixField'
import { hasAnyAudio } from './limitReason'
import { SectionSecondsField } from './SectionSecondsField'
import { useBatch, useMediaPool, useVideoWorkflow } from './videoWorkflow'

/** How long the videos are, and what is heard in them. */
export function CombineSettings({ toleranceChoices }: { toleranceChoices?: ReactNode }) {
  const { t } = useTranslation()
  const { batchRef } = useVideoWorkflow()
  const pools = useMediaPool((context) => context.pools)
  const settings = useBatch(({ context }) => context.settings)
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
      <div className="flex items-start justify-between gap-4">
        <div className="grid gap-1">
          <Label htmlFor="workflow-keep-audio">{t('import.keepAudio')}</Label>
          <p className="text-muted-foreground text-xs">{t('import.keepAudioHint')}</p>
        </div>
        <Switch
          id="workflow-keep-audio"
          checked={settings.keepAudio}
          onCheckedChange={(keepAudio) => batchRef.send({ type: 'SET', change: { keepAudio } })}
        />
      </div>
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

function ToleranceField({ children }: { children: ReactNode }) {
  const { t } = useTranslation()
  const { batchRef } = useVideoWorkflow()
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
