import { createAtom, useAtom } from '@xstate/store-react'
import { listOf, text } from '../../../../common/checks'
import { parseJsonOrNull } from '../../../../common/parseJsonOrNull'
import {
  type TikTokLoginResult,
  type TikTokProfile,
  tiktokProfile,
} from '../../../../common/tiktok'
import {
  invokeTiktokProfileDeleteDir,
  invokeTiktokProfilesList,
  invokeTiktokProfilesSave,
} from '../../../client/ipcClient'
import { describeError, inBackground, logError } from '../../../client/logging'
import { recall } from '../../../kit/remember'

export type { TikTokProfile }

const ENGINE = 'chrome'
/** Where earlier versions kept them, of which another browser knows nothing. */
const EARLIER_KEY = 'quorvane:tiktok-profiles'
const RETRY_AFTER_MS = 5000

/** The latest one first. */
const profiles = createAtom<TikTokProfile[]>([])

let knowing: Promise<void> | undefined

/** Resolves when the host has told of the accounts. Until then there seem to be none. */
export const knowProfiles = (): Promise<void> => (knowing ??= load())

async function load() {
  for (;;) {
    try {
      const kept = await invokeTiktokProfilesList()
      profiles.set(kept ?? storedInBrowser())
      if (!kept && profiles.get().length > 0) void save()
      return migrateProfilesToChrome()
    } catch (error) {
      logError(`[tiktok:profiles] can't be read: ${describeError(error)}`)
      await new Promise((resolve) => setTimeout(resolve, RETRY_AFTER_MS))
    }
  }
}

const storedInBrowser = () =>
  listOf(tiktokProfile)
    .catch([])
    .parse(parseJsonOrNull(recall(EARLIER_KEY, text.catch(''))))

/** Tries until the disk has the latest list. */
async function save() {
  try {
    await invokeTiktokProfilesSave(profiles.get())
  } catch (error) {
    logError(`[tiktok:profiles] not saved yet: ${describeError(error)}`)
    setTimeout(save, RETRY_AFTER_MS)
  }
}

function write(list: TikTokProfile[]) {
  profiles.set(list)
  void save()
}

export const listProfiles = (): TikTokProfile[] => profiles.get()

export const findProfile = (id: string): TikTokProfile | undefined =>
  listProfiles().find((profile) => profile.id === id)

export const useTikTokProfiles = (): TikTokProfile[] => useAtom(profiles)

export const isProfileEnabled = ({ enabled }: TikTokProfile): boolean => enabled !== false

export const profileDisplayName = ({ username, label }: TikTokProfile): string =>
  username ? `@${username}` : label

/** Puts a new account in front; a known one keeps its place. */
export function upsertProfile(profile: TikTokProfile): void {
  const list = listProfiles()
  const isKnown = list.some(({ id }) => id === profile.id)
  const replaced = list.map((other) => (other.id === profile.id ? profile : other))
  write(isKnown ? replaced : [profile, ...list])
}

/** Changes these fields of an account, if it is still there. */
export const updateProfile = (id: string, change: Partial<TikTokProfile>): void =>
  write(listProfiles().map((profile) => (profile.id === id ? { ...profile, ...change } : profile)))

/** What TikTok doesn't tell stays as it was. */
export const learntFrom = ({
  username,
  userId,
  avatarUrl,
}: Partial<TikTokLoginResult>): Partial<TikTokProfile> => ({
  ...(username && { username, label: username }),
  ...(userId && { userId }),
  ...(avatarUrl && { avatarUrl }),
})

export const removeProfile = (id: string): void =>
  write(listProfiles().filter((profile) => profile.id !== id))

/** Earlier versions signed in with another browser, whose folders are of no use to this one. */
export function migrateProfilesToChrome(): void {
  for (const { id, engine, loginStatus, userDataDir } of listProfiles()) {
    if (engine === ENGINE) continue
    const status = loginStatus === 'never' ? 'never' : 'expired'
    updateProfile(id, { engine: ENGINE, loginStatus: status, lastVerifiedAt: null })
    inBackground(invokeTiktokProfileDeleteDir(userDataDir))
  }
}
