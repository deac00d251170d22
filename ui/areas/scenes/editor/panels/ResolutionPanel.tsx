/*
 * Lets the user choose the clip's height and shows the resulting size. The choices are measured
 * against the picture after cropping, so a tighter crop can rule out heights that were open
 * before.
 */
import { useTranslation } from 'react-i18next'
import { croppedFrameSize, outputSize } from '../../../../../common/scenes/crop'
import { RESOLUTION_HEIGHTS } from '../../../../../common/scenes/edits'
import { PresetToggleGroup } from '../../../../kit/controls/PresetToggleGroup'
import type { PanelProps } from './panelProps'

const NAMES: Partial<Record<number, string>> = { 2160: '4K', 1440: '1440p (2K)' }

/** How high the clip is; a picture is never made larger than it was filmed. */
export function ResolutionPanel({ edits, source, disabled, onEdit }: PanelProps) {
  const { t } = useTranslation()
  const cropped = croppedFrameSize(edits, source.width, source.height)
  const size = outputSize(edits, source.width, source.height)
  // With a cropped height of 1080, a choice of 1440 is disabled while 1080 itself stays open. A
  // height of 0 means the source isn't known yet, and then nothing is disabled.
  const heights = RESOLUTION_HEIGHTS.map((height) => ({
    value: height,
    label: NAMES[height] ?? `${height}p`,
    disabled: cropped.height > 0 && height > cropped.height,
  }))
  // In the toggle group 0 stands for the original height, which the edits keep as null; onSelect
  // turns it back.
  return (
    <>
      <PresetToggleGroup
        aria-label={t('editWorkflow.tool.resolution')}
        disabled={disabled}
        value={edits.height ?? 0}
        presets={[{ value: 0, label: t('editWorkflow.resOriginal') }, ...heights]}
        onSelect={(height) => onEdit({ height: height || null })}
      />
      {size.width > 0 && (
        <span className="text-sm tabular-nums">
          {size.width}x{size.height}
        </span>
      )}
    </>
  )
}
