import { getServiceAddress } from '../client/ipcClient'
import { getSessionToken } from './session'

/** The online service's address, without a trailing slash; paths begin with "/server/". */
export const API_BASE = getServiceAddress()

export function authHeaders(
  token: string | null = getSessionToken(),
  extra: Record<string, string> = {},
): Record<string, string> {
  return token ? { Authorization: `Bearer ${token}`, ...extra } : extra
}
