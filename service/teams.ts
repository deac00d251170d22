import { Hono } from 'hono'

interface Team {
  teamId: string
  name: string
  role: string
  /** True for the one that the user works for. */
  isActive: boolean
}

export interface TeamsState {
  teams: Team[]
}

export function teams(state: TeamsState) {
  const myTeams = () => ({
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
