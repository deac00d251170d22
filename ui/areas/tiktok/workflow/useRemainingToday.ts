import { useTikTokWork } from '../work/tiktokWork'

/** How many videos all accounts together may still post today. */
export function useRemainingToday(): number {
  const { profiles, remainingByProfile, dailyLimit } = useTikTokWork()
  return profiles.reduce((sum, { id }) => sum + (remainingByProfile[id] ?? dailyLimit), 0)
}
