import { expect, test } from 'vitest'
import { rewriteLegacyPaths } from './projects'

test('finds Windows paths with the doubled backslashes of JSON', () => {
  const text = JSON.stringify(['C:\\P\\output\\v.mp4', 'C:\\P\\output2\\v.mp4'])
  expect(JSON.parse(rewriteLegacyPaths(text, 'C:\\P', 'output', 'videos', '\\'))).toEqual([
    'C:\\P\\videos\\v.mp4',
    'C:\\P\\output2\\v.mp4',
  ])
})
