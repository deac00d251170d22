import { useTikTokWork } from '../work/tiktokWork'

/** How many videos all accounts together may still post today. */
export const useRemainingToday = (): number =>
  Object.values(useTikTokWork().remainingByProfile).reduce((sum, remaining) => sum + remaining, 0)
