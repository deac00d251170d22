import { createAtom, useAtom } from '@xstate/store-react'
import type { TikTokLoginResult } from '../../../../common/tiktok'
import {
  invokeTiktokProfileDeleteDir,
  invokeTiktokProfileLogin,
  invokeTiktokProfileLogout,
  invokeTiktokProfileVerify,
} from '../../../client/ipcClient'
import { describeError, logError, reportError } from '../../../client/logging'
import { i18n } from '../../../i18n/i18n'
import { announce } from '../../../kit/overlays/Announcer'
import { discardFolder, keepFolder, newProfileFolder } from './profileFolders'
import {
  findProfile,
  knowProfiles,
  learntFrom,
  listProfiles,
  profileDisplayName,
  removeProfile,
  type TikTokProfile,
  updateProfile,
  upsertProfile,
} from './tiktokProfiles'

type Action = 'add' | 'login' | 'verify' | 'logout' | 'remove'

/** What an account's row says after an action. */
export type ProfileProblem =
  | { kind: 'failed'; error: unknown }
  /** The user signed in to another one, which has the session now. */
  | { kind: 'otherAccount'; username: string }

interface ProfileState {
  underWay: Action | null
  problem: ProfileProblem | null
}

const IDLE: ProfileState = { underWay: null, problem: null }

/** By the id of the account; one that is added has none yet. They outlast the screen, as sign-ins do. */
const states = createAtom<Record<string, ProfileState>>({})
const ADDED = { id: '' }

export const useProfileState = ({ id } = ADDED): ProfileState =>
  useAtom(states, (all) => all[id] ?? IDLE)

const setState = (id: string, state: ProfileState) => states.set((all) => ({ ...all, [id]: state }))

export const dismissProblem = ({ id } = ADDED): void => setState(id, IDLE)

/** To a screen reader, which doesn't see the badge. */
function tellStatus({ id }: TikTokProfile) {
  const profile = findProfile(id)
  if (!profile) return
  const status = i18n.t(`tiktok.profiles.status.${profile.loginStatus}`)
  announce(`${profileDisplayName(profile)}: ${status}`)
}

/** Lets an account do one thing at a time. */
async function run(
  { id }: { id: string },
  action: Action,
  work: () => Promise<ProfileProblem | null>,
) {
  if (states.get()[id]?.underWay) return
  setState(id, { underWay: action, problem: null })
  const problem = await work().catch((error): ProfileProblem => {
    logError(`[tiktok:${action}-error] ${describeError(error)}`)
    if (action !== 'verify') reportError(`tiktok_profile_${action}_failed`, error)
    return { kind: 'failed', error }
  })
  setState(id, { underWay: null, problem })
}

export const addProfile = () => run(ADDED, 'add', () => signIn())

export const loginProfile = (profile: TikTokProfile) => run(profile, 'login', () => signIn(profile))

/** The last name of an account that was signed out is still its label. */
const nameOf = ({ username, label }: TikTokProfile) =>
  username ?? (/^[\w.]+$/.test(label) ? label : null)

/** TikTok's number tells, for the user may have renamed the account there. Earlier versions knew the name alone. */
const isOf =
  ({ username, userId }: TikTokLoginResult) =>
  (profile: TikTokProfile) =>
    userId && profile.userId
      ? profile.userId === userId
      : nameOf(profile)?.toLowerCase() === username?.toLowerCase()

/**
 * Has the user sign in in a new folder, so that no account loses what it has when they sign in to
 * another one. Whichever it is gets the new folder.
 */
async function signIn(meant?: TikTokProfile): Promise<ProfileProblem | null> {
  await knowProfiles() // or the new one would take the place of all others
  const proxy = meant?.proxy ?? null
  const userDataDir = await newProfileFolder()
  let session: TikTokLoginResult | null = null
  try {
    session = await invokeTiktokProfileLogin({ userDataDir, proxy })
  } finally {
    if (!session) void discardFolder(userDataDir)
  }
  if (!session) return null

  const found = findProfiles(session, meant)
  if (found.length === 0 && meant && (await isRenamed(session, meant))) found.push(meant)
  const [known, ...others] = found
  const now = new Date().toISOString()
  const profile: TikTokProfile = {
    id: newId(session),
    createdAt: now,
    proxy,
    engine: 'chrome',
    label: i18n.t('tiktok.profiles.pendingLabel'),
    username: null,
    avatarUrl: null,
    ...known,
    ...learntFrom(session),
    userDataDir,
    loginStatus: 'ok',
    lastVerifiedAt: now,
  }
  upsertProfile(profile)
  tellStatus(profile)
  keepFolder(userDataDir)
  for (const { id } of others) removeProfile(id)
  for (const left of [known, ...others]) if (left) void discardFolder(left.userDataDir)
  return meant && isStillSo(meant)
    ? { kind: 'otherAccount', username: profile.username ?? profile.label }
    : null
}

/**
 * Earlier versions didn't know TikTok's number of an account. One that was renamed there is still signed in in its
 * old folder.
 */
async function isRenamed(
  { userId }: TikTokLoginResult,
  { userDataDir, proxy, ...meant }: TikTokProfile,
) {
  if (!userId || meant.userId) return false
  const before = await invokeTiktokProfileVerify({ userDataDir, proxy }).catch(() => null)
  return before?.userId === userId
}

/** The same when an account is added again, so that what waits for it and what it has posted stay its own. */
function newId({ username }: TikTokLoginResult) {
  const id = username && `@${username.toLowerCase()}`
  return id && !findProfile(id) ? id : crypto.randomUUID()
}

/** Those that a session is for, the oldest first: what waits for an account goes by its id. */
function findProfiles(session: TikTokLoginResult, meant?: TikTokProfile) {
  const { username } = session
  const list = listProfiles()
  const same = username ? list.filter(isOf(session)).reverse() : []
  if (same.length > 0) return same
  const mayBeMeant = meant && !(username && nameOf(meant))
  return mayBeMeant ? list.filter(({ id }) => id === meant.id) : []
}

/** For what was learnt of a folder, unless the account has another one by now or is gone. */
const isStillSo = ({ id, userDataDir }: TikTokProfile) =>
  listProfiles().some((profile) => profile.id === id && profile.userDataDir === userDataDir)

export const verifyProfile = (profile: TikTokProfile) =>
  run(profile, 'verify', async () => {
    const { userDataDir, proxy } = profile
    const { loggedIn, ...session } = await invokeTiktokProfileVerify({ userDataDir, proxy })
    if (!isStillSo(profile)) return null
    const isOther = session.username && nameOf(profile) && !isOf(session)(profile)
    const lastVerifiedAt = new Date().toISOString()
    updateProfile(
      profile.id,
      loggedIn && !isOther
        ? { ...learntFrom(session), loginStatus: 'ok', lastVerifiedAt }
        : { loginStatus: 'expired', lastVerifiedAt },
    )
    tellStatus(profile)
    return null
  })

export const logoutProfile = (profile: TikTokProfile) =>
  run(profile, 'logout', async () => {
    const { id, userDataDir, proxy } = profile
    await invokeTiktokProfileLogout({ userDataDir, proxy })
    const signedOut = { username: null, avatarUrl: null, lastVerifiedAt: null }
    if (isStillSo(profile)) updateProfile(id, { ...signedOut, loginStatus: 'never' })
    return null
  })

export const deleteProfile = (profile: TikTokProfile) =>
  run(profile, 'remove', async () => {
    await invokeTiktokProfileDeleteDir(profile.userDataDir)
    if (isStillSo(profile)) removeProfile(profile.id)
    return null
  })
