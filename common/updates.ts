export interface UpdateCheckResult {
  available: boolean
  version: string | null
  notes: string | null
  /** `no_release_key`: this copy was not made from a release, and can install none. */
  error: 'check_failed' | 'no_release_key' | null
}
