import { expect, test } from 'vitest'
import { setLayerText } from '../design/layerTexts'
import { DEFAULT_FREEFORM_CONFIG } from '../design/presets'
import { placeOfClip } from './placeOfClip'
import { DEFAULT_CAPTION_LOOK } from './textLook'

test.each([
  ['is above a title', 'Giảm 50%', 1, 250, 0],
  ['is in its usual place without one', '', 1, 250, 250],
  ['is in its usual place after it', 'Giảm 50%', 5, 250, 250],
  ['stays where the user has put it', 'Giảm 50%', 1, 240, 240],
])('a caption %s', (_, title, startSec, y, seenY) => {
  const texts = title && setLayerText('', 'title', title)
  const look = { ...DEFAULT_CAPTION_LOOK, y }
  const caption = {
    id: 'a',
    lane: 'caption',
    text: 'Chào',
    startSec,
    endSec: startSec + 2,
    look,
  } as const
  expect(placeOfClip(caption, { ...DEFAULT_FREEFORM_CONFIG, texts })).toEqual({ x: 0, y: seenY })
})
