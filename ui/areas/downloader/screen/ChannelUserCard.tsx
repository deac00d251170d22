/*
 * Shows the channel that was found: avatar, name, a badge if it is verified, its handle and its
 * counts. It draws only what it is given and keeps no state.
 */
import { BadgeCheck } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import type { TikTokUser } from '../../../../common/downloader'
import { Badge } from '../../../kit/controls/Badge'
import { Card } from '../../../kit/controls/Card'
import { UserAvatar } from '../../../kit/layout/UserAvatar'
import { formatCompactCount } from './formatCompactCount'

export function ChannelUserCard({ user }: { user: TikTokUser }) {
  const { t } = useTranslation()
  // An empty `nickname` gives way to `uniqueId`, in the heading and for the avatar alike. This
  // needs `||`, as `??` would let the empty text through. The counts are passed to the translation
  // both as numbers and in short form, so a text can choose its wording by the number and show the
  // short form.
  const { uniqueId, nickname, avatar, verified } = user
  return (
    <Card className="flex-row items-center gap-4 p-4">
      <UserAvatar user={{ name: nickname || uniqueId, email: '', image: avatar }} size="lg" />
      <div className="grid min-w-0 gap-0.5">
        <div className="flex items-center gap-2">
          <h2 className="truncate font-heading font-semibold text-lg">{nickname || uniqueId}</h2>
          {verified && (
            <Badge variant="secondary">
              <BadgeCheck role="img" aria-label={t('refactor.verified')} />
            </Badge>
          )}
        </div>
        <p className="truncate text-muted-foreground text-sm">@{uniqueId}</p>
        <p className="text-muted-foreground text-sm tabular-nums">
          {t('tiktok.downloader.channelStats', {
            followerCount: user.followerCount,
            followers: formatCompactCount(user.followerCount),
            videoCount: user.videoCount,
            videos: formatCompactCount(user.videoCount),
            heartCount: user.heartCount,
            hearts: formatCompactCount(user.heartCount),
          })}
        </p>
      </div>
    </Card>
  )
}
