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
  resolveLayers: () => [layer],
  buildFilter(_width, _height, config) {
    const startSec = extractStartSec(config)
    const endSec = startSec + extractHoldSec(config, usualHoldSec)
    const title = fadingPicture([...fadeIn(startSec), fadeOut(endSec)])
    return `[1:v]${title}[title];[bg][title]overlay=0:0:eof_action=pass[v]`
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
