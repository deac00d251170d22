/*
 * Lets the user set two volumes and listen to the mix before any video is made. The preview hook
 * gets the current pools and volumes and gives back whether it plays, whether it can, and the
 * toggle for the button. The component keeps no volumes itself: each slider hands a full new pair
 * to the caller, who must pass it back as `value`.
 */
import { Play, Square } from 'lucide-react'
import type { ComponentProps } from 'react'
import { useTranslation } from 'react-i18next'
import { type AudioVolumes, type MediaPools, VOLUME } from '../../../../common/videos'
import { Button } from '../../../kit/controls/Button'
import { SettingField } from '../../../kit/controls/SettingField'
import { SliderField } from '../../../kit/controls/SliderField'
import { useMixPreview } from './useMixPreview'

interface AudioMixFieldProps {
  /**
   * Put before the slider ids to keep them apart on a page: 'workflow' gives
   * 'workflow-source-volume'.
   */
  idPrefix: string
  pools: MediaPools
  value: AudioVolumes
  onChange(value: AudioVolumes): void
}

/** How loud the clips' own sound and the voice-over are, and a preview of both. */
export function AudioMixField({ idPrefix, pools, value, onChange }: AudioMixFieldProps) {
  const { t } = useTranslation()
  // The button is disabled only when nothing can be previewed and nothing plays, so a running
  // preview can still be stopped.
  const { playing, toggle, canPreview } = useMixPreview(pools, value)
  return (
    <SettingField
      label={t('import.audioMix')}
      className="gap-3"
      action={
        <Button size="sm" variant="outline" disabled={!canPreview && !playing} onClick={toggle}>
          {playing ? <Square /> : <Play />}
          {t(playing ? 'import.audioMixStop' : 'import.audioMixPreview')}
        </Button>
      }
    >
      <div className="grid grid-cols-2 gap-4">
        <VolumeField
          id={`${idPrefix}-source-volume`}
          label={t('import.sourceVolume')}
          value={value.source}
          onChange={(source) => onChange({ ...value, source })}
        />
        <VolumeField
          id={`${idPrefix}-voice-volume`}
          label={t('import.voiceVolume')}
          value={value.voice}
          onChange={(voice) => onChange({ ...value, voice })}
        />
      </div>
    </SettingField>
  )
}

/**
 * The caller's props are spread last and win over the defaults. A step of 0.05 reads as 5%.
 */
const VolumeField = (props: ComponentProps<typeof SliderField>) => (
  <SliderField {...VOLUME} step={0.05} format={{ style: 'percent' }} {...props} />
)
