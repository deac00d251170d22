/*
 * Joins the torn title's drawing and settings, with TornConfig checked for both.
 */
import type { OverlayTemplate } from '../overlayTemplate'
import { TornArt } from './TornArt'
import { mergeTornConfig, type TornConfig } from './tornConfig'

export const tornTemplate: OverlayTemplate<TornConfig> = {
  Art: TornArt,
  mergeConfig: mergeTornConfig,
}
