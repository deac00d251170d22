/*
 * Turns edit values into short texts, so that panels and summaries write them alike. The single
 * formatters serve the controls, and `values` builds on them to describe each tool's setting from
 * a whole set of edits.
 */
import { useTranslation } from 'react-i18next'
import type { CropPreset } from '../../../../common/scenes/crop'
import type { EditToolId, LookEdits } from '../../../../common/scenes/edits'

/** How the settings of the tools are written. */
export function useToolTexts() {
  const { t, i18n } = useTranslation()
  // The number follows the language: 1.5 reads 1,5x in German.
  const times = (value: number) => `${value.toLocaleString(i18n.language)}x`
  const percent = (fraction: number) => `${Math.round(fraction * 100)}%`
  // The other presets are named by their ratio and need no translation.
  const cropPreset = (preset: CropPreset) => {
    if (preset === 'original') return t('editWorkflow.cropOriginal')
    return preset === 'custom' ? t('editWorkflow.cropCustom') : preset
  }
  // Flags that are off drop out; if both are, the empty text gives way to the word for none.
  const flip = ({ flipH, flipV }: LookEdits) =>
    [flipH && t('editWorkflow.flipHorizontal'), flipV && t('editWorkflow.flipVertical')]
      .filter(Boolean)
      .join(', ') || t('editWorkflow.applyAllNone')

  const values: Record<Exclude<EditToolId, 'trim'>, (edits: LookEdits) => string> = {
    volume: ({ volume }) => percent(volume),
    crop: (edits) => cropPreset(edits.cropPreset),
    rotate: ({ rotate }) => `${rotate}°`,
    flip,
    resolution: ({ height }) => (height === null ? t('editWorkflow.resOriginal') : `${height}p`),
    speed: ({ speed }) => times(speed),
    loop: ({ loop }) => times(loop),
  }
  return { times, percent, cropPreset, values }
}
