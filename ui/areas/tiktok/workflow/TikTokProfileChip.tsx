import { Check } from 'lucide-react'
import type { ReactNode } from 'react'
import { Badge } from '../../../kit/controls/Badge'
import { Toggle } from '../../../kit/controls/Toggle'
import { ProfileAvatar } from '../work/ProfileAvatar'
import { profileDisplayName, type TikTokProfile } from '../work/tiktokProfiles'

interface TikTokProfileChipProps {
  profile: TikTokProfile
  active: boolean
  videoCount: number
  hasIssue: boolean
  onSelect(profileId: string): void
}

/** Chooses the account that is shown. */
export const TikTokProfileChip = ({ profile, onSelect, ...chip }: TikTokProfileChipProps) => (
  <CountedChip
    name={profileDisplayName(profile)}
    picture={<ProfileAvatar url={profile.avatarUrl} className="size-5" />}
    onPress={() => onSelect(profile.id)}
    {...chip}
  />
)

interface CountedChipProps extends Pick<TikTokProfileChipProps, 'active' | 'videoCount'> {
  name: string
  picture?: ReactNode
  hasIssue?: boolean
  onPress(): void
}

export function CountedChip(props: CountedChipProps) {
  const { name, picture, active, videoCount, hasIssue = false, onPress } = props
  const isFaulty = hasIssue && videoCount > 0
  return (
    <Toggle
      variant="outline"
      size="sm"
      className="min-w-0 max-w-44 gap-1.5 data-pressed:max-w-50 rounded-full px-1.5"
      title={name}
      pressed={active}
      onPressedChange={onPress}
    >
      {active && <Check aria-hidden className="size-3.5" />}
      {picture}
      <span className="truncate">{name}</span>
      <Badge
        variant={active ? 'default' : isFaulty ? 'destructive' : 'secondary'}
        className="rounded-full px-1.5 tabular-nums"
      >
        {videoCount}
      </Badge>
    </Toggle>
  )
}
