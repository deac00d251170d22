/*
 * Draws accounts as round chips with a video count, of which one is chosen at a time. The group
 * holds no choice itself: the value comes from the parent, and a press goes back to it through
 * onSelect. TikTokProfileChip turns a profile into the plain name, picture and value that
 * CountedChip draws, so the latter can also stand for something that is not a profile.
 */
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { cn } from '../../../kit/cn'
import { CutText } from '../../../kit/content/CutText'
import { Badge } from '../../../kit/controls/Badge'
import { Toggle, ToggleGroup } from '../../../kit/controls/Toggle'
import { ProfileAvatar } from '../work/ProfileAvatar'
import { profileDisplayName, type TikTokProfile } from '../work/tiktokProfiles'

interface ProfileChipGroupProps {
  /** The id of the chosen profile. */
  value: string
  /**
   * Not called when the chosen chip is pressed again: the group then reports an empty list, and
   * the choice stays as it is.
   */
  onSelect(profileId: string): void
  /** The chips. */
  children: ReactNode
}

/** Chooses the account that is shown. For the keyboard it is one step, in which the arrows lead on. */
export const ProfileChipGroup = ({ value, onSelect, children }: ProfileChipGroupProps) => (
  <ToggleGroup
    aria-label={useTranslation().t('tiktok.uploader.profiles')}
    className="w-auto flex-wrap gap-x-1 gap-y-1.5"
    value={[value]}
    onValueChange={([chosen]) => chosen !== undefined && onSelect(chosen)}
  >
    {children}
  </ToggleGroup>
)

interface TikTokProfileChipProps {
  profile: TikTokProfile
  videoCount: number
  hasIssue: boolean
}

/**
 * The rest of the props, videoCount and hasIssue, go on to CountedChip unchanged. Without an
 * avatar there is no picture at all.
 */
export const TikTokProfileChip = ({ profile, ...chip }: TikTokProfileChipProps) => (
  <CountedChip
    value={profile.id}
    name={profileDisplayName(profile)}
    picture={
      profile.avatarUrl && <ProfileAvatar url={profile.avatarUrl} className="-ms-1 size-5" />
    }
    {...chip}
  />
)

interface CountedChipProps extends Pick<TikTokProfileChipProps, 'videoCount'> {
  /**
   * What the group reports when this chip is pressed, so it has to differ from that of the other
   * chips in the group.
   */
  value: string
  name: string
  picture?: ReactNode
  hasIssue?: boolean
}

export function CountedChip(props: CountedChipProps) {
  // An issue turns the badge red only if there are videos: with 2 videos and an issue it is red,
  // with 0 it stays plain and loses its background.
  const { value, name, picture, videoCount, hasIssue = false } = props
  return (
    <Toggle
      variant="outline"
      size="sm"
      className="max-w-full shrink gap-1.5 rounded-full ps-2.5 pe-1.5 sm:text-xs"
      value={value}
    >
      {picture}
      <CutText>{name}</CutText>
      <Badge
        variant={hasIssue && videoCount > 0 ? 'destructive' : 'secondary'}
        className={cn('rounded-full px-1.5 tabular-nums', videoCount === 0 && 'bg-transparent')}
      >
        {videoCount}
      </Badge>
    </Toggle>
  )
}
