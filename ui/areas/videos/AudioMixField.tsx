/*
 * Lets the user set two volumes and hear them together. The field keeps no volumes itself: the
 * caller owns the pair, and each slider hands back a copy with one number replaced. The same pair
 * goes with the pools to `useMixPreview`, which drives the button.
 */
import { Play, Square } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { type AudioVolumes, type MediaPools, VOLUME } from '../../../common/videos'
import { Button } from '../../kit/controls/Button'
import { SettingField } from '../../kit/controls/SettingField'
import { Slider } from '../../kit/controls/Slider'
import { useMixPreview } from './useMixPreview'

interface AudioMixFieldProps {
  idPrefix: string
  pools: MediaPools
  value: AudioVolumes
  onChange(value: AudioVolumes): void
}

/** How loud the clips' own sound and the voice-over are, and a preview of both. */
export function AudioMixField({ idPrefix, pools, value, onChange }: AudioMixFieldProps) {
  const { t } = useTranslation()
  // While a preview plays, the button stays enabled even if `canPreview` turns false, so that the
  // sound can still be stopped.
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
      <VolumeSlider
        id={`${idPrefix}-source-volume`}
        label={t('import.sourceVolume')}
        value={value.source}
        onChange={(source) => onChange({ ...value, source })}
      />
      <VolumeSlider
        id={`${idPrefix}-voice-volume`}
        label={t('import.voiceVolume')}
        value={value.voice}
        onChange={(voice) => onChange({ ...value, voice })}
      />
    </SettingField>
  )
}

interface VolumeSliderProps {
  id: string
  label: string
  value: number
  onChange(value: number): void
}

/**
 * Volumes are fractions, so a step of 0.05 is five percentage points. The label rounds because
 * 0.55 * 100 gives 55.00000000000001 in floating point, which should read 55%.
 */
const VolumeSlider = ({ id, label, value, onChange }: VolumeSliderProps) => (
  <Slider
    id={id}
    aria-label={label}
    {...VOLUME}
    step={0.05}
    format={{ style: 'percent' }}
    value={value}
    onValueChange={(next) => {
      // Passes on a plain number and drops any other shape, so that the volumes stay single
      // numbers.
      if (typeof next === 'number') onChange(next)
    }}
  >
    <div className="flex justify-between gap-2 text-sm">
      <span>{label}</span>
      <span className="text-muted-foreground tabular-nums">{Math.round(value * 100)}%</span>
    </div>
  </Slider>
)
