/*
 * Checks that `inMadeOrder` sorts film parts and batch videos by number within their folder, such
 * folders by their latest file, and other files by their own time.
 */
import { expect, test } from 'vitest'
import { baseName } from '../../kit/format'
import { inMadeOrder } from './madeOrder'

/** Of files with these paths, each made after the one before it. */
const ordered = (paths: string[]) => {
  // The index serves as the time: the first path gets 0, the next 1.
  const files = paths.map((path, modified_at) => ({
    name: baseName(path),
    path,
    file_type: 'video' as const,
    size: 1,
    modified_at,
  }))
  // Reversed to newest first, so a function that returned its input unchanged would fail.
  return inMadeOrder(files.toReversed()).map(({ path }) => path)
}

// In the second case folder `a` has the times 0 and 2 and counts as 2, so it follows `b` with 1.
test.each<[string, string[], string[]]>([
  [
    'the parts of films',
    ['b/b-scene-002.mp4', 'b/b-scene-001.mp4', 'a/a-scene-1000.mp4', 'a/a-scene-999.mp4'],
    ['b/b-scene-001.mp4', 'b/b-scene-002.mp4', 'a/a-scene-999.mp4', 'a/a-scene-1000.mp4'],
  ],
  [
    'a film with a part that is left of an earlier export',
    ['C:\\a\\a-scene-002.mp4', 'C:\\b\\b-scene-001.mp4', 'C:\\a\\a-scene-001.mp4'],
    ['C:\\b\\b-scene-001.mp4', 'C:\\a\\a-scene-001.mp4', 'C:\\a\\a-scene-002.mp4'],
  ],
  [
    'batches',
    ['v/video_2.mp4', 'v/video_1.mp4', 'v/video_10.mp4', 'v/video_9.mp4'],
    ['v/video_1.mp4', 'v/video_2.mp4', 'v/video_9.mp4', 'v/video_10.mp4'],
  ],
  [
    'what is made one by one',
    ['t/video_2-title-card.mp4', 't/video_1-title-card.mp4', 't/Sale-7.mp4', 't/Sale-3.mp4'],
    ['t/video_2-title-card.mp4', 't/video_1-title-card.mp4', 't/Sale-7.mp4', 't/Sale-3.mp4'],
  ],
])('hands on in order: %s', (_, made, expected) => expect(ordered(made)).toEqual(expected))
