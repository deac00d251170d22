import { profileDisplayName, useTikTokProfiles } from '../work/tiktokProfiles'
import { useTikTokWork } from '../work/tiktokWork'

/** Names an account by its id, also one that was removed and still has posts here. */
export function useAccountName(): (profileId: string) => string {
  const profiles = useTikTokProfiles()
  const { rows } = useTikTokWork()
  return (profileId) => {
    const profile = profiles.find(({ id }) => id === profileId)
    const row = rows.find((row) => row.profileId === profileId)
    return profile ? profileDisplayName(profile) : (row?.profileLabel ?? profileId)
  }
}
