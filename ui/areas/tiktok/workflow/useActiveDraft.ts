import { defaultPostSettings } from '../../../../common/tiktok'
import { profileDisplayName } from '../work/tiktokProfiles'
import { useTikTokWork } from '../work/tiktokWork'

const NOTHING = { videos: [], caption: '', settings: defaultPostSettings() }

/** What the chosen account is to post. Without an account its id is empty. */
export function useActiveDraft() {
  const { profiles, activeProfileId, drafts } = useTikTokWork()
  const profileId = activeProfileId ?? ''
  const profile = profiles.find(({ id }) => id === profileId)
  return {
    profileId,
    ...(drafts[profileId] ?? NOTHING),
    /** Names the account behind this. */
    labelWith: (label: string) => (profile ? `${label} · ${profileDisplayName(profile)}` : label),
  }
}
