import { toast } from 'sonner'
import type { UploadJob } from '../../../../common/tiktok'
import { i18n } from '../../../i18n/i18n'
import { listAcceptedAt } from '../waitingVideos'
import { clockText } from './clockText'
import { scheduledAt } from './schedule'
import { showPosts } from './showPosts'
import { listProfiles, profileDisplayName } from './tiktokProfiles'

/** Posts of which the user was told, until they put that away. */
let told: UploadJob[] = []

/**
 * New files are in these places. Where TikTok is yet to show an earlier one, only its own page can change that, so this
 * leads there.
 */
export async function tellEarlier(paths: string[]): Promise<void> {
  const posts = await listAcceptedAt(paths)
  if (posts.length === 0) return
  told = [...told.filter(({ id }) => posts.every((post) => post.id !== id)), ...posts]
  draw()
}

/** For files that are handed on: where they are left out, the list says the same. */
export function hideEarlier(paths: string[]): void {
  told = told.filter(({ videoPath }) => !paths.includes(videoPath))
  draw()
}

/** One message for each account, for each has a page of its own. */
function draw() {
  for (const profile of listProfiles()) {
    const id = `tiktok-earlier-${profile.id}`
    const own = told.filter(({ profileId }) => profileId === profile.id)
    if (own.length === 0) {
      toast.dismiss(id)
      continue
    }
    const forget = () => {
      told = told.filter(({ profileId }) => profileId !== profile.id)
    }
    toast.warning(`${profileDisplayName(profile)}: ${textOf(own)}`, {
      id,
      description: i18n.t('tiktok.posts.earlierHint'),
      duration: Infinity,
      closeButton: true,
      onDismiss: forget,
      action: {
        label: i18n.t('tiktok.posts.open'),
        onClick() {
          forget()
          void showPosts(profile.id)
        },
      },
    })
  }
}

function textOf([post, ...others]: UploadJob[]) {
  const times = [post, ...others].map((one) => (one && scheduledAt(one.settings)) ?? Infinity)
  const time = clockText(new Date(Math.min(...times)).toISOString())
  return others.length === 0
    ? i18n.t('tiktok.posts.earlierOne', { name: post?.videoName, time })
    : i18n.t('tiktok.posts.earlierMany', { count: others.length + 1, time })
}
