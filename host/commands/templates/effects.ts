/*
 * Maps the id of a template to the effect that names its layers and builds its filter. Most
 * templates are one picture that fades in, stays and fades out; they differ only in layer and
 * usual time.
 */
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
const held = (id: string, layer: string, usualHoldSec?: number): TemplateEffect => ({
  id,
  resolveLayers: () => [layer],
  buildFilter(_width, _height, config) {
    const startSec = extractStartSec(config)
    const endSec = startSec + extractHoldSec(config, usualHoldSec)
    const title = fadingPicture([...fadeIn(startSec), fadeOut(endSec)])
    // Input 1 is the picture. `eof_action=pass` lets the video go on once the title has ended.
    return `[1:v]${title}[title];[bg][title]overlay=0:0:eof_action=pass[v]`
  },
})

const effects = [
  tiktokTornEffect,
  held('tiktok-gradient', 'gradient'),
  held('tiktok-intro', 'intro', 2),
  held('tiktok-news', 'newsbar'),
  held('tiktok-comment', 'comment'),
  held('custom', 'custom'),
  freeformEffect,
]

/** The page draws unknown templates as torn ones too. */
export const getEffect = (id: string) =>
  effects.find((effect) => effect.id === id) ?? tiktokTornEffect
