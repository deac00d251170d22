/*
 * Shows one account as a list item with its avatar, name, video count, what is left of its daily
 * limit, and its login state. The quota comes from the shared work state by profile id, while the
 * rest comes from the profile that is passed in.
 */
import { useTranslation } from 'react-i18next'
import { CutText } from '../../../kit/content/CutText'
import { Badge } from '../../../kit/controls/Badge'
import { LoginBadge } from '../work/LoginBadge'
import { ProfileAvatar } from '../work/ProfileAvatar'
import { profileDisplayName, type TikTokProfile } from '../work/tiktokProfiles'
import { useTikTokWork } from '../work/tiktokWork'
import { AccountVideoCount } from './AccountVideoCount'

/** An account: how many videos it is to post, and how many it may still post today. */
export function TikTokAccountRow({ profile }: { profile: TikTokProfile }) {
  const { t } = useTranslation()
  const { remainingByProfile, dailyLimit } = useTikTokWork()
  const { id, avatarUrl, loginStatus } = profile
  // An account without an entry has its whole limit left. Only a missing entry falls back, so a
  // stored 0 stays 0: with a limit of 10, no entry shows 10 left, and 0 shows the error badge.
  const remaining = remainingByProfile[id] ?? dailyLimit
  return (
    <li className="flex items-center gap-3 rounded-lg px-2 py-1.5">
      <ProfileAvatar url={avatarUrl} />
      <div className="grid min-w-0 grow grid-cols-1 gap-0.5">
        <div className="flex items-center gap-2">
          <CutText className="grow font-medium text-sm">{profileDisplayName(profile)}</CutText>
          <AccountVideoCount profile={profile} />
        </div>
        <span className="flex gap-1">
          <Badge variant={remaining > 0 ? 'secondary' : 'error'} className="rounded-full px-2">
            {remaining > 0
              ? t('tiktok.uploader.quota.remaining', { remaining, limit: dailyLimit })
              : t('tiktok.uploader.quota.exhausted')}
          </Badge>
          <LoginBadge status={loginStatus} />
        </span>
      </div>
    </li>
  )
}
