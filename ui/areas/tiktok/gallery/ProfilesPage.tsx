/*
 * Shows the profiles page in a set of named scenes, each made of accounts, host answers and
 * something the user has pressed. For each scene prepare ends what is still pending, refills the
 * profile store, replaces the host's answers and then, in a timer, does the pressing. The pending
 * logins are shared between scenes through one list of callbacks.
 */
import type { TikTokLoginResult, TikTokRuntimeStatus } from '../../../../common/tiktok'
import { answers } from '../../../gallery/fakeHost'
import { Scenes } from '../../../gallery/Sample'
import { SampleScreen } from '../../../gallery/SampleScreen'
import { LONG_NAME } from '../../../gallery/sampleData'
import { TikTokProfilesPage } from '../profiles/TikTokProfilesPage'
import { addProfile, dismissProblem, loginProfile, verifyProfile } from '../work/profileActions'
import {
  listProfiles,
  removeProfile,
  type TikTokProfile,
  upsertProfile,
} from '../work/tiktokProfiles'

/**
 * The id is left empty on purpose of no scene using it: prepare gives each profile its own before
 * it is stored.
 */
const profile = (username: string | null, more: Partial<TikTokProfile> = {}): TikTokProfile => ({
  id: '',
  label: username ?? 'Tài khoản TikTok',
  username,
  avatarUrl: null,
  userDataDir: `/profiles/${username}`,
  createdAt: '',
  proxy: null,
  engine: 'chrome',
  loginStatus: 'ok',
  lastVerifiedAt: null,
  ...more,
})

/**
 * The order counts, since logInToSecond picks by position: the second account here is the expired
 * one.
 */
const shops = [
  profile('shop.vay.hoa', { avatarUrl: '/icon.svg' }),
  profile('giay_chay_bo', { loginStatus: 'expired', enabled: false }),
  profile('son.duong', { loginStatus: 'unknown' }),
  profile(null, { loginStatus: 'never' }),
]

/** What is under way until the next scene. */
const waiting: (() => void)[] = []
/**
 * Stays pending until prepare calls the stored callback, and then resolves to null instead of an
 * account.
 */
const wait = () => new Promise<null>((resolve) => waiting.push(() => resolve(null)))
/**
 * Sets the name as well as the message, because a plain Error has the name "Error" whatever its
 * message is.
 */
const fail = (name: string) => async () => {
  throw Object.assign(new Error(name), { name })
}

const runtime = {
  ready: true,
  path: '/usr/bin/chrome',
  version: 'chrome',
  standIn: false,
  hasDisplay: true,
}

interface Scene {
  runtime?(): Promise<TikTokRuntimeStatus>
  profiles?: TikTokProfile[]
  login?(): Promise<TikTokLoginResult | null>
  verify?(): Promise<never>
  /** What the user has pressed. */
  pressed?(profiles: TikTokProfile[]): void
}

/**
 * Does nothing when the list holds fewer than two profiles.
 */
const logInToSecond = ([, second]: TikTokProfile[]) => second && loginProfile(second)

const SCENES: Record<string, Scene> = {
  Accounts: { profiles: shops },
  'Only tried out': { profiles: shops, runtime: async () => ({ ...runtime, standIn: true }) },
  'No account': {},
  'Looking for a browser': { runtime: () => new Promise(() => {}) },
  'No browser': { runtime: async () => ({ ...runtime, ready: false }) },
  'Engine fails': { runtime: fail('TikTokSidecarError') },
  Adding: { profiles: shops, login: wait, pressed: addProfile },
  'Signing in again': { profiles: shops, login: wait, pressed: logInToSecond },
  'Another account': {
    profiles: shops,
    // The second profile is giay_chay_bo, so a login that answers son.duong comes back with a
    // different account than the one asked for.
    login: async () => ({ username: 'son.duong', avatarUrl: null }),
    pressed: logInToSecond,
  },
  'All fails': {
    profiles: shops,
    login: fail('TikTokLaunchFailed'),
    verify: fail('TikTokProfileLocked'),
    // Adding and verifying are both started without waiting, so the failures of the login and of
    // each verification come up in the same scene.
    pressed(profiles) {
      addProfile()
      profiles.forEach(verifyProfile)
    },
  },
  'Long names, 40 rows': {
    profiles: Array.from({ length: 40 }, (_, index) =>
      profile(index ? `shop_${index}` : LONG_NAME.repeat(2)),
    ),
  },
}

/**
 * Whatever a scene leaves out falls back to an answer that works, so no answer of the scene before
 * stays in force.
 */
function prepare({ profiles = [], pressed, ...given }: Scene) {
  // Taking the callbacks out with splice ends each pending login once and leaves the list empty
  // for those of the new scene.
  for (const end of waiting.splice(0)) end()
  for (const { id } of listProfiles()) removeProfile(id)
  // The fresh ids keep the rows apart, both from one another and from those of the scene before.
  for (const shown of profiles.toReversed()) upsertProfile({ ...shown, id: crypto.randomUUID() })
  Object.assign(answers, {
    'tiktok:runtime_check': given.runtime ?? (async () => runtime),
    'tiktok:profile_create_dir': () => '/profiles/new',
    'tiktok:profile_delete_dir': () => undefined,
    'tiktok:profile_login': given.login ?? (async () => ({ username: 'moi', avatarUrl: null })),
    'tiktok:profile_verify': given.verify ?? (async () => ({ loggedIn: false, username: null })),
    'tiktok:profile_logout': () => undefined,
  })
  // By then what the last scene had under way has ended.
  setTimeout(() => {
    // Comes before the pressing, so that it takes away only a problem left over from the scene
    // before.
    dismissProblem()
    // The profiles are read back from the store because only those carry the new ids; the ones in
    // the scene still have empty ones.
    pressed?.(listProfiles())
  })
}

/** The TikTok accounts in all their states, with a host that signs in to nothing. */
export const ProfilesPage = () => (
  <Scenes scenes={SCENES} prepare={prepare}>
    {() => <SampleScreen path="/tiktok-profiles" screen={TikTokProfilesPage} />}
  </Scenes>
)
