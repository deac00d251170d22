import { toast } from 'sonner'
import type { UploadJob } from '../../../../common/tiktok'
import { i18n } from '../../../i18n/i18n'
import { listAcceptedAt } from '../waitingVideos'
import { clockText } from './clockText'
import { scheduledAt } from './schedule'
import { showPosts } from './showPosts'

/**
 * New files are in these places. Where TikTok is yet to show an earlier one, only its own page can change that, so this
 * leads there.
 */
export async function tellEarlier(paths: string[]): Promise<void> {
  const posts = await listAcceptedAt(paths)
  for (const profileId of new Set(posts.map((post) => post.profileId))) {
    const own = posts.filter((post) => post.profileId === profileId)
    toast.warning(titleOf(own), {
      id: `tiktok-earlier-${profileId}`,
      description: i18n.t('tiktok.posts.earlierHint'),
      duration: Infinity,
      closeButton: true,
      action: {
        label: i18n.t('tiktok.posts.show', { name: own[0]?.profileLabel }),
        onClick: () => void showPosts(profileId),
      },
    })
  }
}

function titleOf(posts: UploadJob[]) {
  const names = [...new Set(posts.map(({ videoName }) => videoName))]
  const first = Math.min(...posts.map(({ settings }) => scheduledAt(settings) ?? Infinity))
  const time = clockText(new Date(first).toISOString())
  return names.length === 1
    ? i18n.t('tiktok.posts.earlierOne', { name: names[0], time })
    : i18n.t('tiktok.posts.earlierMany', { count: names.length, time })
}
