/*
 * Fills the chip group from the shared work state: each profile gets its count from its draft and
 * its warning from the tab issues, both looked up by profile id. Choosing a chip changes the
 * active profile in that state, which useActiveDraft follows.
 */
import { useTikTokWork } from '../work/tiktokWork'
import { ProfileChipGroup, TikTokProfileChip } from './TikTokProfileChip'
import { useActiveDraft } from './useActiveDraft'

/** The accounts, and how many videos each is to post. Nothing where there is none. */
export function TikTokProfileChips({ className }: { className?: string }) {
  // An account may have no draft yet, which counts as 0 videos.
  const { actions, profiles, drafts, tabIssues } = useTikTokWork()
  const { profileId } = useActiveDraft()
  if (profiles.length === 0) return null
  return (
    <div className={className}>
      <ProfileChipGroup value={profileId} onSelect={actions.setActiveProfileId}>
        {profiles.map((profile) => (
          <TikTokProfileChip
            key={profile.id}
            profile={profile}
            videoCount={drafts[profile.id]?.videos.length ?? 0}
            hasIssue={Boolean(tabIssues[profile.id])}
          />
        ))}
      </ProfileChipGroup>
    </div>
  )
}
