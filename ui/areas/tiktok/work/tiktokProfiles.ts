import { useAtom } from '@xstate/store-react'
import { z } from 'zod'
import { flag, maybe, text, textOrNull } from '../../../../common/checks'
import { invokeTiktokProfileDeleteDir } from '../../../client/ipcClient'
import { inBackground } from '../../../client/logging'
import { storedList } from '../../../kit/storedList'

const ENGINE = 'chrome'

const profileForm = z.object({
  id: text,
  /** Shown while no user name is known; else the one that was last known. */
  label: text,
  /** Where the browser keeps the account's sign-in. */
  userDataDir: text,
  /** An ISO time, as is `lastVerifiedAt`. */
  createdAt: text,
  proxy: z.looseObject({ server: text, timezone: maybe(text) }).nullable(),
  /** What was last learnt of the sign-in. */
  loginStatus: z.enum(['never', 'ok', 'expired', 'unknown']),
  /** Without "@". */
  username: textOrNull,
  avatarUrl: textOrNull,
  lastVerifiedAt: textOrNull,
  /** The browser that the folder belongs to. */
  engine: text.catch(''),
  enabled: maybe(flag),
})

/** A TikTok account that the application may post to, from any project. */
export type TikTokProfile = z.infer<typeof profileForm>

const profiles = storedList('tiktok-profiles', {
  entry: profileForm,
  changeEvent: 'quorvane:tiktok-profiles-changed',
})

/** The latest one first. */
export const listProfiles = (): TikTokProfile[] => profiles.of('').get()

export const useTikTokProfiles = (): TikTokProfile[] => useAtom(profiles.of(''))

export const isProfileEnabled = ({ enabled }: TikTokProfile): boolean => enabled !== false

/** Puts a new account in front; a known one keeps its place. */
export function upsertProfile(profile: TikTokProfile): void {
  const list = listProfiles()
  const isKnown = list.some(({ id }) => id === profile.id)
  const replaced = list.map((other) => (other.id === profile.id ? profile : other))
  profiles.write('', isKnown ? replaced : [profile, ...list])
}

/** Changes these fields of an account, if it is still there. */
export function updateProfile(id: string, change: Partial<TikTokProfile>): void {
  const list = listProfiles()
  profiles.write(
    '',
    list.map((profile) => (profile.id === id ? { ...profile, ...change } : profile)),
  )
}

export function removeProfile(id: string): void {
  profiles.write(
    '',
    listProfiles().filter((profile) => profile.id !== id),
  )
}

/** Earlier versions signed in with another browser, whose folders are of no use to this one. */
export function migrateProfilesToChrome(): void {
  for (const { id, engine, loginStatus, userDataDir } of listProfiles()) {
    if (engine === ENGINE) continue
    const status = loginStatus === 'never' ? 'never' : 'expired'
    updateProfile(id, { engine: ENGINE, loginStatus: status, lastVerifiedAt: null })
    inBackground(invokeTiktokProfileDeleteDir(userDataDir))
  }
}
migrateProfilesToChrome()
