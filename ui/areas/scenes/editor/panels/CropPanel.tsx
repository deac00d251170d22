/*
 * Offers crop forms as presets and the crop's size in pixels as two fields. Both ways end in one
 * onEdit patch that sets the preset and the crop together, so the two can't drift apart. The sizes
 * shown are worked out anew from the edits on each render, and nothing is kept here.
 */
import { useTranslation } from 'react-i18next'
import {
  CROP_PRESETS,
  type CropPreset,
  cropForPixelSize,
  cropForPreset,
  croppedFrameSize,
  detectCropPreset,
} from '../../../../../common/scenes/crop'
import { PresetToggleGroup } from '../../../../kit/controls/PresetToggleGroup'
import { FULL_FRAME } from '../cropDrag'
import { useToolTexts } from '../toolTexts'
import { PixelField } from './PixelField'
import type { PanelProps } from './panelProps'

/** Which form the picture has, or how large it is. */
export function CropPanel({ edits, source, disabled, onEdit }: PanelProps) {
  const { t } = useTranslation()
  const texts = useToolTexts()
  const { width, height } = source
  // If the whole video already has the form of a preset, that preset stands in for 'original',
  // which is then left out of the list.
  const ownForm = detectCropPreset(width, height, edits.rotate)
  const presets = CROP_PRESETS.filter((preset) => preset !== 'original' || !ownForm)
  const size = croppedFrameSize(edits, width, height)
  // The size without a crop, which is the upper limit for both fields.
  const whole = croppedFrameSize({ ...edits, crop: null }, width, height)

  function choose(cropPreset: CropPreset) {
    const isFree = cropPreset === 'custom'
    // A free crop starts from the present one, so choosing it changes nothing in the picture;
    // without one it starts as the whole frame.
    const crop = isFree
      ? (edits.crop ?? FULL_FRAME)
      : cropForPreset(cropPreset, width, height, edits.rotate)
    onEdit({ cropPreset, crop })
  }
  // The side that wasn't typed keeps its present size: typing a width of 600 at 800 x 450 asks for
  // 600 x 450. The form becomes free.
  const resize = (typed: Partial<typeof size>) =>
    onEdit({
      cropPreset: 'custom',
      crop: cropForPixelSize(edits, width, height, { ...size, ...typed }),
    })

  return (
    <>
      <PresetToggleGroup
        aria-label={t('editWorkflow.tool.crop')}
        disabled={disabled || width === 0}
        value={(edits.cropPreset === 'original' && ownForm) || edits.cropPreset}
        presets={presets.map((preset) => ({ value: preset, label: texts.cropPreset(preset) }))}
        onSelect={choose}
      />
      <div className="flex items-center gap-1.5 text-muted-foreground text-sm">
        <PixelField
          label={t('editWorkflow.cropWidth')}
          value={size.width}
          max={whole.width}
          disabled={disabled}
          onCommit={(typed) => resize({ width: typed })}
        />
        x
        <PixelField
          label={t('editWorkflow.cropHeight')}
          value={size.height}
          max={whole.height}
          disabled={disabled}
          onCommit={(typed) => resize({ height: typed })}
        />
        px
      </div>
    </>
  )
}
