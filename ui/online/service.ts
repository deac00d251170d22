import { getSessionToken } from './session'

/** The online service's address, without a trailing slash; paths begin with "/server/". */
export const API_BASE: string = import.meta.env.VITE_API_BASE ?? ''

export function authHeaders(
  token: string | null = getSessionToken(),
  extra: Record<string, string> = {},
): Record<string, string> {
  return token ? { Authorization: `Bearer ${token}`, ...extra } : extra
}
