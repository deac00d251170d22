export interface UpdateCheckResult {
  available: boolean
  version: string | null
  notes: string | null
  error: 'check_failed' | null
}
