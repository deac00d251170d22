import { join } from 'node:path'
import { recordOf } from '../../../common/checks'
import { type PostedVideos, postedVideo } from '../../../common/tiktok'
import { keptRecord } from '../../lib/keptRecord'

/** Twenty accounts that post as much as they may need a year for these. */
const MOST_KEPT = 150_000

/** What was posted from any project; null when nothing was ever kept. */
export function postedVideos(appDataDir: string) {
  const file = keptRecord<PostedVideos | null>(
    join(appDataDir, 'tiktok-posted-videos.json'),
    recordOf(postedVideo),
    null,
  )
  return {
    read: file.read,
    wasDamaged: file.wasDamaged,
    /** Of more, the oldest are forgotten. */
    add: (posted: PostedVideos) =>
      file.change((all) =>
        Object.fromEntries(Object.entries({ ...all, ...posted }).slice(-MOST_KEPT)),
      ),
  }
}
