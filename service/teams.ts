import { Hono } from 'hono'
import { z } from 'zod'
import type { MyTeams, Team } from '../common/account'
import { text } from '../common/checks'
import { bodyOf } from './body'
import type { Visits } from './pages/visits'
import { asNow, type SignedIn } from './session'

export interface TeamsState {
  teams: Team[]
}

/** Of the page on which users say who belongs to their team. */
export type TeamVisits = Visits<object>

const myTeams = ({ teams }: TeamsState): MyTeams => ({
  name: teams.find((team) => team.isActive)?.name ?? '',
  teams,
})

export const teams = (visits: TeamVisits) =>
  new Hono<SignedIn<TeamsState>>()
    .get('/me', (c) => c.json(myTeams(c.var.account)))
    .post('/page', (c) => c.json({ url: visits.start(c, {}) }))
    .post('/switch', async (c) => {
      const { account } = c.var
      const { teamId } = await bodyOf(c, z.object({ teamId: text }))
      if (!isIn(account, teamId)) return c.notFound()
      c.var.ifNotKept(asNow(account, 'teams'))
      account.teams = account.teams.map((team) => ({ ...team, isActive: team.teamId === teamId }))
      return c.json(myTeams(account))
    })

/** Everybody has one. */
export const ownTeam = ({ teams }: TeamsState) => teams.find(({ role }) => role === 'owner')

export const isIn = ({ teams }: TeamsState, teamId: string) =>
  teams.some((team) => team.teamId === teamId)

/** They go on working in the team that they are in until they switch. */
export function takeIn(member: TeamsState, { teamId, name }: Team) {
  member.teams = [...member.teams, { teamId, name, role: 'member', isActive: false }]
}

/** Who was working in that team is back in their own. */
export function letGo(member: TeamsState, teamId: string) {
  const left = member.teams.filter((team) => team.teamId !== teamId)
  const isElsewhere = left.some(({ isActive }) => isActive)
  member.teams = isElsewhere
    ? left
    : left.map((team) => ({ ...team, isActive: team.role === 'owner' }))
}
