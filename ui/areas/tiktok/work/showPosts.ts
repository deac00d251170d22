import { toast } from 'sonner'
import { isFailure } from '../../../../common/errors'
import { invokeTiktokProfileShowPosts } from '../../../client/ipcClient'
import { i18n } from '../../../i18n/i18n'
import { problemText } from './failures'
import { loginProfile } from './profileActions'
import {
  findProfile,
  profileDisplayName,
  type TikTokProfile,
  updateProfile,
} from './tiktokProfiles'

/**
 * Opens an account's list on TikTok, where its posts can be seen and deleted. It has a window with the account's own
 * sign-in, for the user's browser knows one account at most.
 */
export async function showPosts(profileId: string): Promise<void> {
  const profile = findProfile(profileId)
  if (!profile) return
  const name = profileDisplayName(profile)
  const id = toast.info(i18n.t('tiktok.posts.opening', { name }), { duration: 10_000 })
  try {
    await openList(profile).catch(async (error) => {
      if (!isFailure(error, 'TikTokLoginExpired')) throw error
      updateProfile(profileId, { loginStatus: 'expired' })
      await loginProfile(profile)
      const latest = findProfile(profileId)
      if (latest?.loginStatus === 'ok') await openList(latest)
    })
  } catch (error) {
    toast.error(problemText(i18n.t, { kind: 'failed', error }), { id })
  }
}

const openList = ({ userDataDir, proxy }: TikTokProfile) =>
  invokeTiktokProfileShowPosts({ userDataDir, proxy })
