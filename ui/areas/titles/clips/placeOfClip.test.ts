/*
 * Checks that a caption in its usual place goes to the middle of the frame while a title stands
 * there, and otherwise keeps its place. Each case runs on the config as edited and on one already
 * stripped by `withoutSamples`, and both must agree.
 */
import { expect, test } from 'vitest'
import { setLayerText, withoutSamples } from '../design/layerTexts'
import { DEFAULT_FREEFORM_CONFIG } from '../design/presets'
import { placeOfClip } from './placeOfClip'
import { DEFAULT_CAPTION_LOOK } from './textLook'

const captionFrom = (startSec: number, look = DEFAULT_CAPTION_LOOK) =>
  ({ id: 'a', lane: 'caption', text: 'Chào', startSec, endSec: startSec + 2, look }) as const

// The caption lasts two seconds from `startSec`. A `y` of 240 differs from the usual 250, so it
// counts as moved by the user.
test.each([
  ['is above a title', 'Giảm 50%', 1, 250, 0],
  ['is above a title that reads like a sample', 'Tiêu đề của bạn', 1, 250, 0],
  ['is in its usual place without one', '', 1, 250, 250],
  ['is in its usual place after it', 'Giảm 50%', 5, 250, 250],
  ['stays where the user has put it', 'Giảm 50%', 1, 240, 240],
])('a caption %s', (_, title, startSec, y, seenY) => {
  const texts = title && setLayerText('', 'title', title)
  const caption = captionFrom(startSec, { ...DEFAULT_CAPTION_LOOK, y })
  const config = { ...DEFAULT_FREEFORM_CONFIG, texts }
  expect(placeOfClip(caption, config)).toEqual({ x: 0, y: seenY })
  expect(placeOfClip(caption, withoutSamples(config))).toEqual({ x: 0, y: seenY }) // in the video
})

test('a caption makes way for no title to lie on another', () => {
  const texts = JSON.stringify({ title: 'Giảm 50%', sub: 'Chỉ hôm nay' })
  // At 0.5 this layer's middle is 0 pixels from the frame's, so the middle is taken too and the
  // caption stays at 250.
  const layers = DEFAULT_FREEFORM_CONFIG.layers.map((layer) =>
    layer.id === 'sub' ? { ...layer, y: 0.5 } : layer,
  )
  const config = { ...DEFAULT_FREEFORM_CONFIG, layers, texts }
  expect(placeOfClip(captionFrom(1), config)).toEqual({ x: 0, y: 250 })
})
