import { queryOptions } from '@tanstack/react-query'
import { z } from 'zod'
import { type MyTeams, myTeams } from '../../../common/account'
import { text } from '../../../common/checks'
import { hasOwnService, invokeShellOpenUrl } from '../../client/ipcClient'
import { logInfo } from '../../client/logging'
import { i18n } from '../../i18n/i18n'
import { fetchServiceJson, LONGEST_WAIT_MS } from '../../online/serviceRequest'

export function getMyTeam(): Promise<MyTeams> {
  logInfo('[teams] getMyTeam')
  return fetchServiceJson('/server/teams/me', myTeams, {
    logLabel: '[teams] GET /me',
    failureText: 'Không tải được team. Thử lại sau ít phút.',
  })
}

/** The answer takes the place of the cached `myTeamQuery`. */
export function switchTeam(teamId: string): Promise<MyTeams> {
  logInfo('[teams] switchTeam')
  return fetchServiceJson('/server/teams/switch', myTeams, {
    method: 'POST',
    body: { teamId },
    signal: AbortSignal.timeout(LONGEST_WAIT_MS),
    logLabel: '[teams] POST /switch',
    failureText: 'Không đổi được team. Thử lại sau ít phút.',
  })
}

/** The address of the published service's website, without a trailing slash. */
const WEB_BASE: string = import.meta.env.VITE_WEB_BASE ?? ''

export const hasTeamPage = (): boolean => hasOwnService() || WEB_BASE !== ''

/** Opens the page where users say who belongs to their team, in their browser. */
export async function openTeamPage(): Promise<void> {
  await invokeShellOpenUrl(hasOwnService() ? await ownTeamPage() : `${WEB_BASE}/console/team`)
}

/** The service of this computer makes an address that only this user can open. */
async function ownTeamPage() {
  const { url } = await fetchServiceJson('/server/teams/page', z.object({ url: text }), {
    method: 'POST',
    signal: AbortSignal.timeout(LONGEST_WAIT_MS),
    logLabel: '[teams] POST /page',
    failureText: i18n.t('account.manage.failed'),
  })
  return url
}

export const myTeamQueryKey = ['team', 'me']

export const myTeamQuery = queryOptions({
  queryKey: myTeamQueryKey,
  queryFn: getMyTeam,
  staleTime: 60_000,
  retry: false,
})

/** Belongs in the key of everything that is cached for one team. */
export const activeTeamId = (myTeams: MyTeams | undefined): string | null =>
  myTeams?.teams.find((team) => team.isActive)?.teamId ?? null
