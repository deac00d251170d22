/*
 * Checks the filter text of looks, and which grades are neutral.
 */
import { expect, test } from 'vitest'
import { clipFilterText, isNeutralGrade, type Look } from './looks'

const grade = { brightness: 1, contrast: 1, saturation: 1, warmth: 0 }

// Effects scale with their intensity: half of 12 gives 6px, a quarter of 360 gives 90deg.
test.each<[Look, string]>([
  [{}, 'none'],
  [{ color: grade, fx: { kind: 'blur', intensity: 0 } }, 'none'],
  [{ fx: { kind: 'vignette', intensity: 1 } }, 'none'], // painted over the picture
  [
    { color: { ...grade, contrast: 1.2 }, fx: { kind: 'blur', intensity: 0.5 } },
    'contrast(1.2) blur(6px)',
  ],
  [
    { color: { ...grade, warmth: 0.5 }, fx: { kind: 'hue', intensity: 0.25 } },
    'url(#ve-warmth) hue-rotate(90deg)',
  ],
])('a canvas draws %j with the filter %s', (look, expected) => {
  expect(clipFilterText(look)).toBe(expected)
  // Of the grade, only contrast and warmth change above, so the text tells whether it is neutral.
  expect(isNeutralGrade(look.color ?? grade)).toBe(!/contrast|warmth/.test(expected))
})
