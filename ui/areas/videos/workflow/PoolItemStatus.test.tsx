/*
 * Renders the status of one pool item in each of its states and compares the plain text. Each case
 * lays a few fields over a pending item without a duration, and counts as video unless it names a
 * kind. The language is fixed first, as the expected texts are English. The two cases of 1.99
 * seconds show that rounding goes down and that sounds get no warning.
 */
import { expect, test } from 'vitest'
import type { PoolItem } from '../../../../common/videos'
import { i18n } from '../../../i18n/i18n'
import type { MediaKind } from '../../../media/mediaFiles'
import { render } from '../../../testing/render'
import { PoolItemStatus } from './PoolItemStatus'

await i18n.changeLanguage('en')

const item: PoolItem = {
  id: '1',
  originalPath: '/a.mp4',
  fileName: 'a.mp4',
  previewUrl: '',
  isSelected: true,
  normalizeStatus: 'pending',
}

test.each<[Partial<PoolItem>, string, MediaKind?]>([
  [{}, ''],
  [{ duration: 12.9 }, '12s'],
  [{ duration: 1.44 }, '1.4s · too short'],
  [{ duration: 1.99 }, '1.9s · too short'],
  [{ duration: 1.99 }, '1s', 'audio'],
  [{ duration: 12.9, normalizeStatus: 'normalizing' }, ''],
  [{ duration: 0.4, normalizeStatus: 'error', normalizeError: 'TOO_SHORT' }, 'error'],
  [{ normalizeStatus: 'error', normalizeError: 'PROBE_FAILED' }, "can't be read yet"],
  [{ normalizeStatus: 'error', normalizeError: 'COPYING' }, 'still being copied'],
])('%o shows "%s"', async (state, text, type = 'video') => {
  const shown = await render(<PoolItemStatus item={{ ...item, ...state }} type={type} />)
  expect(shown.textContent).toBe(text)
})
