import { useTranslation } from 'react-i18next'
import { CutText } from '../../../kit/content/CutText'
import { Badge } from '../../../kit/controls/Badge'
import { LoginBadge } from '../work/LoginBadge'
import { ProfileAvatar } from '../work/ProfileAvatar'
import { profileDisplayName, type TikTokProfile } from '../work/tiktokProfiles'
import { useTikTokWork } from '../work/tiktokWork'

/** An account: how many videos it is to post, and how many it may still post today. */
export function TikTokAccountRow({ profile }: { profile: TikTokProfile }) {
  const { t } = useTranslation()
  const { drafts, tabIssues, remainingByProfile, dailyLimit } = useTikTokWork()
  const { id, avatarUrl, loginStatus } = profile
  const count = drafts[id]?.videos.length ?? 0
  const remaining = remainingByProfile[id] ?? dailyLimit
  return (
    <li className="flex items-center gap-3 rounded-lg px-2 py-1.5">
      <ProfileAvatar url={avatarUrl} />
      <div className="grid min-w-0 grow gap-0.5">
        <CutText className="font-medium text-sm">{profileDisplayName(profile)}</CutText>
        <span className="flex gap-1">
          <Badge variant={remaining > 0 ? 'secondary' : 'error'} className="rounded-full px-2">
            {remaining > 0
              ? t('tiktok.uploader.quota.remaining', { remaining, limit: dailyLimit })
              : t('tiktok.uploader.quota.exhausted')}
          </Badge>
          <LoginBadge status={loginStatus} />
        </span>
      </div>
      {count > 0 && (
        <Badge variant={tabIssues[id] ? 'destructive' : 'default'} className="rounded-full px-2">
          {t('sceneWorkflow.toolVideoCount', { count })}
        </Badge>
      )}
    </li>
  )
}
