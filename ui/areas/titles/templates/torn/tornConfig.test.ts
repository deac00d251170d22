/*
 * Checks that missing, partial, out-of-range and wrongly typed settings all come out complete.
 */
import { expect, test } from 'vitest'
import { mergeTornConfig } from './tornConfig'

// The least hold follows the box's duration here: 8 raises a hold of 3 to 9.5, and 20 gives 21.5.
test.each([
  [null, { title: 'TIÊU ĐỀ MẪU', startSec: 0, boxDurationSec: 5, holdSec: 10, bandFigure: '' }],
  [
    { boxDurationSec: 8, holdSec: 3 },
    { boxDurationSec: 8, holdSec: 9.5 },
  ],
  [{ boxDurationSec: 20 }, { boxDurationSec: 20, holdSec: 21.5 }],
  [
    { boxDurationSec: -2, holdSec: 70 },
    { boxDurationSec: 5, holdSec: 60 },
  ],
  [
    { startSec: 900, bandFigure: 5, title: '' },
    { startSec: 600, bandFigure: '', title: '' },
  ],
  [{ colors: { title: '#000000' } }, { colors: { title: '#000000', boxFill: '#0E0E0E' } }],
])('%j becomes complete settings', (given, expected) => {
  const merged = mergeTornConfig(given)
  expect(merged).toMatchObject(expected)
  // Merging settings that are already complete must change nothing.
  expect(mergeTornConfig(merged)).toEqual(merged)
})
