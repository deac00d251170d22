import { CROP_PRESET_RATIOS, cropForPreset } from '../../../../../common/scenes/crop'
import type { LookEdits } from '../../../../../common/scenes/edits'
import type { PanelProps } from './panelProps'

/** Turns the picture; a crop of a certain form gets that form again. */
export const turnPatch = (
  { cropPreset }: LookEdits,
  { width, height }: PanelProps['source'],
  degrees: number,
): Partial<LookEdits> => {
  const rotate = (degrees % 360) as LookEdits['rotate']
  const hasForm = CROP_PRESET_RATIOS[cropPreset] !== undefined
  return { rotate, ...(hasForm && { crop: cropForPreset(cropPreset, width, height, rotate) }) }
}
