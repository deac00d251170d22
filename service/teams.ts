import { Hono } from 'hono'
import { z } from 'zod'
import type { MyTeams, Team } from '../common/account'
import { text } from '../common/checks'
import { bodyOf } from './body'
import type { SignedIn } from './session'

export interface TeamsState {
  teams: Team[]
}

const myTeams = ({ teams }: TeamsState): MyTeams => ({
  name: teams.find((team) => team.isActive)?.name ?? '',
  teams,
})

export const teams = new Hono<SignedIn<TeamsState>>()
  .get('/me', (c) => c.json(myTeams(c.var.account)))
  .post('/switch', async (c) => {
    const { account } = c.var
    const { teamId } = await bodyOf(c, z.object({ teamId: text }))
    if (!account.teams.some((team) => team.teamId === teamId)) return c.notFound()
    account.teams = account.teams.map((team) => ({ ...team, isActive: team.teamId === teamId }))
    return c.json(myTeams(account))
  })
