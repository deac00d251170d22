import { Hono } from 'hono'
import type { MyTeams, Team } from '../common/online'

export interface TeamsState {
  teams: Team[]
}

export function teams(state: TeamsState) {
  const myTeams = (): MyTeams => ({
    name: state.teams.find((team) => team.isActive)?.name ?? '',
    teams: state.teams,
  })
  return new Hono()
    .get('/me', (c) => c.json(myTeams()))
    .post('/switch', async (c) => {
      const { teamId } = await c.req.json()
      if (!state.teams.some((team) => team.teamId === teamId)) return c.notFound()
      state.teams = state.teams.map((team) => ({ ...team, isActive: team.teamId === teamId }))
      return c.json(myTeams())
    })
}
