/*
 * Sends requests that change the state to a router whose `keep` fails as on a full disk, and
 * checks that the state stays as it was. A case makes two failing tries, compares the state with a
 * snapshot, then tries once more with room on the disk. The cases share one `state`, prepared at
 * the top with what the requests need, so each ends by putting the snapshot back.
 */
import { expect, test } from 'vitest'
import { sampleNetwork } from './referrals/sampleNetwork'
import { createRouter } from './router'
import { digestOf } from './session'

const { state, lan, minh } = sampleNetwork()
const [newcomer] = state.accounts.slice(-1)
const sent = { sourceKey: 'a', fileName: 'a.mp4', sizeBytes: 3, driveFileId: 'a', error: null }
lan.driveAccount = { email: 'lan@example.com', needsReconnect: false }
lan.driveUploads = [{ id: 'a', name: 'a.mp4', size: 3, sourceKey: 'a', startedAt: 0 }]
lan.teams = [...lan.teams, { teamId: 't', name: 'Minh', role: 'member', isActive: false }]
const ofLan = { ownerId: lan.user.id, teamId: 't', name: 'Son', templateId: 'freeform' }
state.titleTemplates = [{ ...ofLan, id: 't', config: '{}', shared: true }]
state.sessions = state.accounts.map(({ user }) => ({
  tokenDigest: digestOf(user.name),
  userId: user.id,
}))

const bank = { bankName: 'Vietcombank', bankAccount: '0123456789', bankHolder: 'NGUYEN THI LAN' }
const invited = { email: 'new@example.com', commissionPercent: 9 }
/**
 * The last account already has this e-mail, so this case invites a user the state knows.
 */
const added = { email: newcomer?.user.email, commissionPercent: 9 }
const applicant = { fullName: 'An', phone: '0900000000', note: null }

test.each([
  ['POST', 'collaborators/me/payouts', bank],
  ['POST', 'collaborators/me/downline', invited],
  ['POST', 'collaborators/me/downline', added],
  ['PATCH', `collaborators/downline/${minh.user.id}`, { commissionPercent: 10 }],
  ['DELETE', `collaborators/downline/${minh.user.id}`],
  ['POST', 'collaborators/me/application', applicant, 'An'],
  ['POST', 'referrals/me/code', { code: 'lan-2027' }],
  ['POST', 'teams/switch', { teamId: 't' }],
  ['POST', 'drive/complete', sent],
  ['POST', 'drive/disconnect'],
  ['PATCH', 'title-templates/t', { shared: false }],
])(
  '%s %s changes nothing on a full disk, however often it is tried',
  async (method, path, body?: object, name = 'Lan') => {
    let isDiskFull = true
    const { fetch } = createRouter(state, {
      keep: async () => {
        if (isDiskFull) throw new Error('ENOSPC')
      },
    })
    const ask = async () => {
      // The name serves as the token: the sessions above hold `digestOf(user.name)`, so `Bearer
      // Lan` belongs to Lan.
      const headers = { Authorization: `Bearer ${name}` }
      const request = { method, headers, body: body && JSON.stringify(body) }
      return (await fetch(new Request(`http://127.0.0.1/server/${path}`, request))).status
    }
    const before = JSON.stringify(state)
    // The second request starts after the first has failed. Something left behind by the first
    // could make it answer differently.
    expect([await ask(), await ask()]).toEqual([500, 500])
    expect(JSON.stringify(state)).toBe(before)
    isDiskFull = false
    expect(await ask()).toBe(200)
    Object.assign(state, JSON.parse(before))
  },
)
