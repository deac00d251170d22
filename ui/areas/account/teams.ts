import { queryOptions } from '@tanstack/react-query'
import { type MyTeams, myTeams } from '../../../common/account'
import { logInfo } from '../../client/logging'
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
