import { type FreeformConfig, mergeFreeformConfig } from '../../../../../common/freeformConfig'
import type { OverlayTemplate } from '../overlayTemplate'
import { FreeformArt } from './FreeformArt'

export const freeformTemplate: OverlayTemplate<FreeformConfig> = {
  id: 'freeform',
  Art: FreeformArt,
  mergeConfig: mergeFreeformConfig,
}
