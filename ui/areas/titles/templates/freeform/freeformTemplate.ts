/*
 * Joins the drawing of freeform titles to the function that completes their configs, as one
 * template.
 */
import {
  type FreeformConfig,
  mergeFreeformConfig,
} from '../../../../../common/titles/freeformConfig'
import type { OverlayTemplate } from '../overlayTemplate'
import { FreeformArt } from './FreeformArt'

export const freeformTemplate: OverlayTemplate<FreeformConfig> = {
  Art: FreeformArt,
  mergeConfig: mergeFreeformConfig,
}
