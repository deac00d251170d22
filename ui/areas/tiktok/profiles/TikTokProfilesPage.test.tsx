/*
 * Tests the page of TikTok accounts and the actions behind it against a fake host. The handlers
 * set before each test keep their state in `folders` and `inUse`, so a test can check which
 * folders are left and who is signed in there. Accounts are put in place by `has`; then the page
 * is driven through its buttons, or an action is called directly, and the outcome is read from the
 * screen, the stored list and the folders. Where a new start of the application matters, the
 * module registry is reset and a module imported again.
 */
import { act } from 'react'
import { beforeEach, expect, test, vi } from 'vitest'
import type { TikTokLoginResult, UploadPlanEntry } from '../../../../common/tiktok'
import { answers, hostState } from '../../../gallery/fakeHost'
import { SampleScreen } from '../../../gallery/SampleScreen'
import { i18n } from '../../../i18n/i18n'
import { press } from '../../../testing/press'
import { render } from '../../../testing/render'
import { signIn } from '../../../testing/signIn'
import { addProfile, loginProfile, verifyProfile } from '../work/profileActions'
import {
  listProfiles,
  removeProfile,
  type TikTokProfile,
  updateProfile,
  upsertProfile,
} from '../work/tiktokProfiles'
import { TikTokProfilesPage } from './TikTokProfilesPage'

// The tests find buttons and messages by their English texts, so the language is settled before
// the first of them runs.
await i18n.changeLanguage('en')

/**
 * The answer of a host whose browser is ready. Tests spread it and change single fields.
 */
const RUNTIME = {
  ready: true,
  path: '/chrome',
  version: 'chrome',
  standIn: false,
  hasDisplay: true,
}
const STAND_IN = /Nothing gets to TikTok/

/** The folders that there are, and who is signed in there. */
const folders = new Map<string, string | null>()
/** In these a post runs. */
const inUse = new Set<string>()
/** Answers for the user in the window that opens; null when they close it. */
let user: () => Promise<string | null>

/**
 * The `name` tells the kind of failure, and the message on the screen depends on it:
 * 'TikTokLaunchFailed' leads to "Couldn't start Chrome".
 */
const failure = (name: string) => Object.assign(new Error(name), { name })
const session = (username: string): TikTokLoginResult => ({ username, avatarUrl: null })

// Accounts, folders and locks can outlast a test, so all three are emptied here. The handlers are
// assigned anew as well, because some tests replace single ones.
beforeEach(async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  vi.spyOn(console, 'warn').mockReturnValue()
  await signIn()
  for (const { id } of listProfiles()) removeProfile(id)
  folders.clear()
  inUse.clear()
  Object.assign(answers, {
    'tiktok:runtime_check': async () => RUNTIME,
    'tiktok:profile_create_dir'({ profileId }) {
      // The profile id doubles as the path of the folder, and null says that nobody is signed in
      // there yet.
      folders.set(profileId, null)
      return profileId
    },
    'tiktok:profile_delete_dir'({ userDataDir }) {
      // Thrown before the entry is deleted, so a refused deletion leaves the folder in place.
      if (inUse.has(userDataDir)) throw failure('TikTokProfileLocked')
      folders.delete(userDataDir)
    },
    async 'tiktok:profile_login'({ userDataDir }) {
      // The folder is written only once the user has answered. If `user` rejects, the entry stays
      // as it was; null, for a closed window, is stored and also returned as null.
      const username = await user()
      folders.set(userDataDir, username)
      return username ? session(username) : null
    },
    async 'tiktok:profile_verify'({ userDataDir }) {
      // A folder that doesn't exist and one in which nobody is signed in give the same answer,
      // `loggedIn: false`.
      const username = folders.get(userDataDir) ?? null
      return { loggedIn: username !== null, username, avatarUrl: null }
    },
    async 'tiktok:profile_logout'({ userDataDir }) {
      folders.set(userDataDir, null)
    },
  } satisfies typeof answers)
})

/** An account that was added before the test. */
function has(username: string, more: Partial<TikTokProfile> = {}) {
  const profile: TikTokProfile = {
    id: `id of ${username}`,
    label: username,
    username,
    userDataDir: `folder of ${username}`,
    createdAt: '',
    proxy: null,
    loginStatus: 'ok',
    avatarUrl: null,
    lastVerifiedAt: null,
    engine: 'chrome',
    ...more,
  }
  // Uses the path after `more` was applied. The folder counts as signed in whatever `loginStatus`
  // says, so a test that needs something else there sets the entry itself.
  folders.set(profile.userDataDir, username)
  upsertProfile(profile)
  return profile
}

const open = () => render(<SampleScreen path="/tiktok-profiles" screen={TikTokProfilesPage} />)
/**
 * An empty string until the screen is there, so polling can simply try again.
 */
const screen = () => document.querySelector('[data-slot=screen]')?.textContent ?? ''
/**
 * Keeps the order of the list, so a comparison also checks the place of each account.
 */
const rows = () => listProfiles().map(({ id, loginStatus }) => `${id}: ${loginStatus}`)

test('without a browser it says so, until one is there', async () => {
  answers['tiktok:runtime_check'] = async () => ({ ...RUNTIME, ready: false })
  await open()
  await expect.poll(screen).toContain('Google Chrome required')
  // A check that fails is not the same as one that finds no browser, and has its own message.
  answers['tiktok:runtime_check'] = () => Promise.reject(failure('TikTokBrowserClosed'))
  await press('Re-check')
  await expect.poll(screen).toContain("Couldn't start the TikTok engine")
  // With `standIn: true` the runtime still counts as ready: the list opens, and the notice is
  // shown along with it.
  answers['tiktok:runtime_check'] = async () => ({ ...RUNTIME, standIn: true })
  await press('Re-check')
  await expect.poll(screen).toContain('Profile list')
  expect(screen()).toMatch(STAND_IN)
})

test('an account that is added again keeps all but its folder, which may be in use', async () => {
  has('shop_b')
  has('shop_a', { enabled: false })
  has('shop_c')
  inUse.add('folder of shop_a')
  // Differs from the stored name only in case and is taken for the same account, which keeps its
  // id, its place and `enabled: false` but takes over the new spelling.
  user = async () => 'SHOP_A'
  await open()
  await press('Add profile')
  await expect.poll(screen).toContain('@SHOP_A')
  // The account stored last comes first, hence shop_c at the top. Adding shop_a again leaves it in
  // the middle.
  expect(rows()).toEqual(['id of shop_c: ok', 'id of shop_a: ok', 'id of shop_b: ok'])
  const [, added] = listProfiles()
  expect(added).toMatchObject({ enabled: false, username: 'SHOP_A' })
  // The sign-in took place in a new folder, to which the account now points; the old one is locked
  // and still exists.
  expect(folders.get(added?.userDataDir ?? '')).toBe('SHOP_A')

  // The next start deletes what a post still needed.
  expect(folders.has('folder of shop_a')).toBe(true)
  inUse.clear()
  // Without the reset, the import could return the module as already loaded and its start would
  // not run again. The new start deletes the folder to which no account points, which leaves three
  // folders for three accounts.
  vi.resetModules()
  await import('../work/profileFolders')
  await expect.poll(() => folders.has('folder of shop_a')).toBe(false)
  expect(folders.size).toBe(3)
})

test('a window that is closed leaves nothing behind, and one that fails says why', async () => {
  let close = () => {}
  user = () =>
    new Promise((resolve) => {
      // Keeps the login window open until the test calls `close`, so that the waiting state can be
      // checked in between.
      close = () => resolve(null)
    })
  await open()
  await press('Add profile')
  await expect.poll(screen).toContain('Waiting for login…')
  // The folder is made before anyone has signed in, so closing the window has to remove it again.
  expect(folders.size).toBe(1)
  await act(async () => close())
  await expect.poll(screen).toContain('Add profile')
  expect([listProfiles(), folders.size]).toEqual([[], 0])
  expect(screen()).not.toContain("Couldn't complete the action")

  user = () => Promise.reject(failure('TikTokLaunchFailed'))
  await press('Add profile')
  await expect.poll(screen).toContain("Couldn't start Chrome")
  expect([listProfiles(), folders.size]).toEqual([[], 0])
})

test('who signs in to another account by mistake takes nothing from either', async () => {
  has('shop_b')
  const meant = has('shop_a', { loginStatus: 'expired' })
  user = async () => 'shop_b'
  await open()
  await press('Login')
  await expect.poll(screen).toContain('You logged in as @shop_b')
  // Compared as a whole, so a change to the folder, the name or the status would fail here.
  expect(listProfiles()[0]).toEqual(meant)
  expect(rows()).toEqual(['id of shop_a: expired', 'id of shop_b: ok'])

  user = async () => 'shop_a'
  await press('Login')
  await expect.poll(rows).toEqual(['id of shop_a: ok', 'id of shop_b: ok'])
  // One folder for each account, signed in as that account: nothing of the mistaken login is left
  // over.
  expect([...folders.values()].sort()).toEqual(['shop_a', 'shop_b'])
})

test('an account that was signed out is still the same when it comes back', async () => {
  has('shop_a')
  user = async () => 'shop_b'
  await open()
  await press('Log out')
  await expect.poll(screen).toContain('Never logged in')
  // Signing out clears `username`, so the label is what still says whose account it was.
  expect(listProfiles()).toMatchObject([{ username: null, label: 'shop_a' }])
  await press('Login')
  // shop_b gets an entry of its own in front, with an id that the test can't foresee. The account
  // that was signed out keeps its id and its status.
  await expect.poll(rows).toEqual([expect.stringMatching(/: ok$/), 'id of shop_a: never'])
  user = async () => 'shop_a'
  // Only the account that was signed out offers 'Login' now, as the other one is 'ok' and offers
  // 'Log out'.
  await press('Login')
  await expect.poll(rows).toEqual([expect.stringMatching(/: ok$/), 'id of shop_a: ok'])
})

test('a check writes what it learnt, and nothing else', async () => {
  const profile = has('shop_a')
  await open()
  // The folder now belongs to someone else than the account says. The check calls that an expired
  // login and doesn't rename the account.
  folders.set(profile.userDataDir, 'shop_b')
  await press('Check login')
  await expect.poll(screen).toContain('@shop_aLogin expired')

  // Meanwhile the account is switched off, or signed in anew.
  folders.set(profile.userDataDir, 'shop_a')
  const check = answers['tiktok:profile_verify']
  answers['tiktok:profile_verify'] = async (asked) => {
    // Switches the account off while the check is under way. The result has to be merged into the
    // account as it is by then; writing back the `profile` that was passed in would switch it on
    // again.
    document.querySelector<HTMLElement>('[role=switch]')?.click()
    return check?.(asked) as never
  }
  await act(() => verifyProfile(profile))
  expect(listProfiles()).toMatchObject([{ loginStatus: 'ok', enabled: false }])
  answers['tiktok:profile_verify'] = async () => {
    // The account moves to a new folder during the check. The answer is about the old folder, so
    // it must not turn the status 'ok' into an expired one.
    upsertProfile({ ...profile, userDataDir: 'new' })
    return { loggedIn: false, username: null, avatarUrl: null }
  }
  await act(() => verifyProfile(profile))
  expect(rows()).toEqual(['id of shop_a: ok'])
})

test('an account is removed with its folder, unless that is in use', async () => {
  const { id } = has('shop_a')
  const planned = vi.spyOn(answers as Required<typeof answers>, 'tiktok:plan_list')
  // One planned upload for this account is enough for the confirmation to mention waiting videos.
  planned.mockReturnValue([{ profileId: id }] as UploadPlanEntry[])
  inUse.add('folder of shop_a')
  await open()
  const question = () => document.querySelector('[role=alertdialog]')?.textContent
  const remove = async () => {
    await press('Remove')
    // A function and not an element, because the dialog may not be there yet and each poll has to
    // look again.
    const confirm = () =>
      document.querySelector<HTMLElement>('[role=alertdialog] button:last-child')
    await expect.poll(confirm).not.toBeNull()
    await expect.poll(question).toContain('Videos that wait for this account')
    await act(async () => confirm()?.click())
  }
  // The locked folder makes the first attempt fail, and the account stays listed, so that the same
  // removal succeeds once the lock is gone.
  await remove()
  await expect.poll(screen).toContain('Profile busy - another upload is running')
  expect(listProfiles()).toHaveLength(1)
  inUse.clear()
  await remove()
  await expect.poll(screen).toContain('No TikTok account connected')
  expect(folders.size).toBe(0)
  planned.mockRestore()
})

test('an account that is removed and added again has the same id, by which its videos wait', async () => {
  const add = async (username: string) => {
    user = async () => username
    await addProfile()
    return listProfiles()[0]?.id ?? ''
  }
  const id = await add('shop_a')
  removeProfile(id)
  // The id comes back although the account was removed and the case of the name differs, so videos
  // that were planned under it find their account again.
  expect(await add('Shop_A')).toBe(id)

  // The id now belongs to an account with another name. Adding shop_a must not take that entry
  // over, so a second one with a different id is expected.
  updateProfile(id, { username: 'renamed', label: 'renamed' })
  expect(await add('shop_a')).not.toBe(id)
  expect(listProfiles()).toHaveLength(2)
})

test('a shop that was renamed on TikTok before its number was known keeps its videos', async () => {
  const profile = has('shop_a', { loginStatus: 'expired' })
  // Neither the name nor the number matches what is stored, as the account has no `userId` yet. It
  // is still renamed in place, under its old id, and not added as a second account.
  const renamed = { username: 'shop_new', userId: '7', avatarUrl: null }
  answers['tiktok:profile_login'] = async () => renamed
  answers['tiktok:profile_verify'] = async () => ({ ...renamed, loggedIn: true })
  await loginProfile(profile)
  expect(listProfiles()).toMatchObject([{ ...renamed, id: profile.id, loginStatus: 'ok' }])
})

test('accounts of another browser have to sign in again, and damaged ones are left out', async () => {
  const old = has('shop_a', { engine: 'other' })
  const stored = [
    old,
    { ...old, id: 'new', engine: 'other', loginStatus: 'never' },
    { id: 'damaged' },
  ]
  localStorage.setItem('quorvane:tiktok-profiles', JSON.stringify(stored))
  // With no list at the host, the accounts have to come from `localStorage`.
  hostState.tiktokProfiles = null
  vi.resetModules()
  const store = await import('../work/tiktokProfiles')
  await store.knowProfiles()
  // A login made in another browser is of no use here, so 'ok' becomes 'expired', while 'never'
  // had no login to lose. The entry that has nothing but an id is dropped.
  expect(store.listProfiles()).toMatchObject([
    { id: old.id, engine: 'chrome', loginStatus: 'expired' },
    { id: 'new', engine: 'chrome', loginStatus: 'never' },
  ])
  // The account from the other browser stays, but its folder goes.
  await expect.poll(() => folders.size).toBe(0)
})

test('one account signs in once at a time', async () => {
  const profile = has('shop_a', { loginStatus: 'expired' })
  const opened = vi.fn(async () => 'shop_a')
  user = opened
  // Both calls are made before either has ended, and the login window may open only once for the
  // two.
  await Promise.all([loginProfile(profile), loginProfile(profile)])
  expect(opened).toHaveBeenCalledOnce()
})
