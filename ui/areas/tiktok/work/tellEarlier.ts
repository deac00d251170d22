import { toast } from 'sonner'
import type { UploadJob } from '../../../../common/tiktok'
import { i18n } from '../../../i18n/i18n'
import { listAcceptedAt } from '../waitingVideos'
import { clockText } from './clockText'
import { scheduledAt } from './schedule'
import { showPosts } from './showPosts'
import { listProfiles } from './tiktokProfiles'

/** Places of which the user was told, and that they have not put away. */
let told: string[] = []

/**
 * New files are in these places. Where TikTok is yet to show an earlier one, only its own page can change that, so this
 * leads there.
 */
export async function tellEarlier(paths: string[]): Promise<void> {
  told.push(...paths)
  const posts = await listAcceptedAt(told)
  for (const { id } of listProfiles()) {
    const own = posts.filter(({ profileId }) => profileId === id)
    if (own.length === 0) continue
    toast.warning(titleOf(own), {
      id: toastOf(id),
      description: i18n.t('tiktok.posts.earlierHint'),
      duration: Infinity,
      closeButton: true,
      onDismiss: hideEarlier,
      action: { label: i18n.t('tiktok.posts.open'), onClick: () => void showPosts(id) },
    })
  }
}

/** For whoever hands the new files on: the user then learns it from the list that they are in, or not. */
export function hideEarlier(): void {
  told = []
  for (const { id } of listProfiles()) toast.dismiss(toastOf(id))
}

const toastOf = (profileId: string) => `tiktok-earlier-${profileId}`

function titleOf(posts: UploadJob[]) {
  const names = [...new Set(posts.map(({ videoName }) => videoName))]
  const first = Math.min(...posts.map(({ settings }) => scheduledAt(settings) ?? Infinity))
  const time = clockText(new Date(first).toISOString())
  return names.length === 1
    ? i18n.t('tiktok.posts.earlierOne', { name: names[0], time })
    : i18n.t('tiktok.posts.earlierMany', { count: names.length, time })
}
