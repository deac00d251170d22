import { Check } from 'lucide-react'
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { Badge } from '../../../kit/controls/Badge'
import { Toggle, ToggleGroup } from '../../../kit/controls/Toggle'
import { ProfileAvatar } from '../work/ProfileAvatar'
import { profileDisplayName, type TikTokProfile } from '../work/tiktokProfiles'

interface ProfileChipGroupProps {
  /** The id of the chosen profile. */
  value: string
  onSelect(profileId: string): void
  /** The chips. */
  children: ReactNode
}

/** Chooses the account that is shown. For the keyboard it is one step, in which the arrows lead on. */
export const ProfileChipGroup = ({ value, onSelect, children }: ProfileChipGroupProps) => (
  <ToggleGroup
    aria-label={useTranslation().t('tiktok.uploader.profiles')}
    className="w-auto flex-wrap gap-1.5"
    value={[value]}
    onValueChange={([chosen]) => chosen !== undefined && onSelect(chosen)}
  >
    {children}
  </ToggleGroup>
)

interface TikTokProfileChipProps {
  profile: TikTokProfile
  active: boolean
  videoCount: number
  hasIssue: boolean
}

export const TikTokProfileChip = ({ profile, ...chip }: TikTokProfileChipProps) => (
  <CountedChip
    value={profile.id}
    name={profileDisplayName(profile)}
    picture={<ProfileAvatar url={profile.avatarUrl} className="size-5" />}
    {...chip}
  />
)

interface CountedChipProps extends Pick<TikTokProfileChipProps, 'active' | 'videoCount'> {
  value: string
  name: string
  picture?: ReactNode
  hasIssue?: boolean
}

export function CountedChip(props: CountedChipProps) {
  const { value, name, picture, active, videoCount, hasIssue = false } = props
  const isFaulty = hasIssue && videoCount > 0
  return (
    <Toggle
      variant="outline"
      size="sm"
      className="min-w-0 max-w-44 gap-1.5 rounded-full px-1.5 data-pressed:max-w-50"
      title={name}
      value={value}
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
