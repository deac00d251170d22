/*
 * Joins the drawing component and the merging of settings under the id that `getTemplate` looks
 * for.
 */
import type { OverlayTemplate } from '../overlayTemplate'
import { FreeformArt } from './FreeformArt'
import { type FreeformConfig, mergeFreeformConfig } from './freeformConfig'

export const freeformTemplate: OverlayTemplate<FreeformConfig> = {
  id: 'freeform',
  Art: FreeformArt,
  mergeConfig: mergeFreeformConfig,
}
