/*
 * Tests reading and switching teams against the service that `signIn` fakes, which therefore has
 * to run before the first request. It also checks which team id counts as active when there is
 * none.
 */
import { expect, test, vi } from 'vitest'
import { signIn } from '../../testing/signIn'
import { activeTeamId, getMyTeam, switchTeam } from './teams'

const own = { teamId: 't1', name: 'Shop', role: 'owner', isActive: true }
const other = { teamId: 't2', name: 'Studio', role: 'member', isActive: false }

test('switching answers the teams as they are from then on', async () => {
  await signIn({ teams: [own, other] })
  expect(activeTeamId(await getMyTeam())).toBe('t1')
  const switched = await switchTeam('t2')
  expect([switched.name, activeTeamId(switched)]).toEqual(['Studio', 't2'])

  // An unknown team rejects with the text for a failed switch, and the teams read afterwards still
  // equal the last good answer.
  vi.spyOn(console, 'error').mockReturnValue()
  await expect(switchTeam('gone')).rejects.toThrow('Không đổi được team.')
  expect(await getMyTeam()).toEqual(switched)
})

test('no team is active before the teams are loaded, or when none is marked', () => {
  expect(activeTeamId(undefined)).toBeNull()
  expect(activeTeamId({ name: '', teams: [other] })).toBeNull()
})
