/*
 * Checks how the active team's id is found: null without loaded teams or without a marked one,
 * else the id of the team whose `isActive` is true.
 */
import { expect, test } from 'vitest'
import { activeTeamId } from './teams'

test('no team is active before the teams are loaded, or when none is marked', () => {
  const team = { teamId: 't1', name: 'Shop', role: 'owner', isActive: false }
  const active = { ...team, teamId: 't2', isActive: true }
  expect(activeTeamId(undefined)).toBeNull()
  expect(activeTeamId({ name: '', teams: [team] })).toBeNull()
  expect(activeTeamId({ name: 'Shop', teams: [team, active] })).toBe('t2')
})
