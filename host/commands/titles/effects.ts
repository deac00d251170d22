/*
 * Maps each template to the effect that says which pictures to draw and how FFmpeg lays them over
 * the video. Templates with one still picture share `held`, and two bring effects of their own.
 */
import type { TemplateId } from '../../../common/titles'
import { freeformEffect } from './freeform'
import {
  extractHoldSec,
  extractStartSec,
  fadeIn,
  fadeOut,
  fadingPicture,
  type TemplateEffect,
} from './templateEffect'
import { tiktokTornEffect } from './tiktokTorn'

/** A title that is one picture, which stays for a while. */
const held = (layer: string, usualHoldSec?: number): TemplateEffect => ({
  resolveLayers: (config) => [{ state: layer, config }],
  buildFilter({ fps }, config, areaOf) {
    const startSec = extractStartSec(config)
    // The hold counts from the start: a start of 1 and a hold of 2 give 3.
    const endSec = startSec + extractHoldSec(config, usualHoldSec)
    const title = fadingPicture([...fadeIn(startSec), fadeOut(endSec)], fps)
    const { x, y } = areaOf(1)
    // Once the title's stream ends, `eof_action=pass` lets the video go on without it.
    return `[1:v]${title}[title];[bg][title]overlay=${x}:${y}:eof_action=pass[v]`
  },
})

export const effects: Record<TemplateId, TemplateEffect> = {
  'tiktok-torn': tiktokTornEffect,
  'tiktok-gradient': held('gradient'),
  'tiktok-intro': held('intro', 2),
  'tiktok-news': held('newsbar'),
  'tiktok-comment': held('comment'),
  custom: held('custom'),
  freeform: freeformEffect,
}
