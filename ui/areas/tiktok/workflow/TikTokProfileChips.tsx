import { useTikTokWork } from '../work/tiktokWork'
import { TikTokProfileChip } from './TikTokProfileChip'

/** Chooses the account whose videos and settings are shown. Nothing where there is none. */
export function TikTokProfileChips() {
  const { actions, profiles, activeProfileId, drafts, tabIssues } = useTikTokWork()
  if (profiles.length === 0) return null
  return (
    <div className="flex flex-wrap gap-1.5 border-b p-3">
      {profiles.map((profile) => (
        <TikTokProfileChip
          key={profile.id}
          profile={profile}
          active={profile.id === activeProfileId}
          videoCount={drafts[profile.id]?.videos.length ?? 0}
          hasIssue={Boolean(tabIssues[profile.id])}
          onSelect={actions.setActiveProfileId}
        />
      ))}
    </div>
  )
}
