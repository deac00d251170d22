/*
 * Sets the volume with a slider and a mute button. Muting is no state of its own but a volume of
 * 0, so sliding down to 0 mutes as well, and the last audible volume is remembered for the way
 * back.
 */
import { Volume2, VolumeX } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { VOLUME_RANGE } from '../../../../../common/scenes/edits'
import { IconAction } from '../../../../kit/controls/IconAction'
import { Slider } from '../../../../kit/controls/Slider'
import { useToolTexts } from '../toolTexts'
import type { PanelProps } from './panelProps'

export function VolumePanel({ edits, disabled, onEdit }: PanelProps) {
  const { t } = useTranslation()
  const { percent } = useToolTexts()
  const { volume } = edits
  const isMuted = volume === 0
  // Starts at full volume if the edits are already muted, as the earlier volume isn't known then.
  const [lastHeard, setLastHeard] = useState(volume || 1)
  // Set during rendering, which React allows under a condition that soon turns false; without it
  // this would loop. After 0.6 and a mute, lastHeard stays 0.6, and unmuting restores it.
  if (!isMuted && volume !== lastHeard) setLastHeard(volume)
  return (
    <>
      <IconAction
        label={t(isMuted ? 'editWorkflow.unmute' : 'editWorkflow.mute')}
        disabled={disabled}
        onClick={() => onEdit({ volume: isMuted ? lastHeard : 0 })}
      >
        {isMuted ? <VolumeX /> : <Volume2 />}
      </IconAction>
      <div className="w-56">
        <Slider
          {...VOLUME_RANGE}
          aria-label={t('editWorkflow.tool.volume')}
          valueText={percent(volume)}
          disabled={disabled}
          value={volume}
          onValueChange={(value) => typeof value === 'number' && onEdit({ volume: value })}
        />
      </div>
      <span className="w-11 text-sm tabular-nums">{percent(volume)}</span>
    </>
  )
}
