import { mkdir } from 'node:fs/promises'
import { dirname, join, resolve } from 'node:path'
import { Deferred, Effect } from 'effect'
import { InvalidInputError } from '../../lib/errors'
import { remove } from '../../lib/files'
import { tryIo } from '../../lib/tryIo'
import { folderInSnap, isOfSnapStore } from '../../shell/findBrowser'
import { TikTokError } from './errors'
import { chosenChrome, findChrome } from './findChrome'
import { doWithoutKeyring } from './keyring'

export type ProfileFolders = ReturnType<typeof profileFolders>

/** The folders in which browsers keep the sign-ins of accounts, one for each. */
export function profileFolders(appDataDir: string, hasKeyring: () => Promise<boolean>) {
  const usualRoot = join(appDataDir, 'tiktok-profiles')
  const rootInSnap = `${folderInSnap(appDataDir)}-tiktok-profiles`
  // Whichever browser they were made for: the user may have got another one since.
  const checkOwn = (folder: string) =>
    resolve(folder) === folder && [usualRoot, rootInSnap].includes(dirname(folder))
      ? Effect.void
      : new InvalidInputError({ message: `Not the folder of an account: ${folder}` })

  /** The turns of all who want a folder. The first one has it. */
  const lines = new Map<string, Set<Deferred.Deferred<void>>>()
  function callFirst([first]: Iterable<Deferred.Deferred<void>>) {
    if (first) Deferred.doneUnsafe(first, Effect.void)
  }

  /**
   * Keeps everybody else out of a folder until the scope ends. Whoever `waits` is the next to have it, before all who
   * ask later.
   */
  const hold = Effect.fnUntraced(function* (folder: string, waits = false) {
    yield* checkOwn(folder)
    const line = lines.get(folder) ?? new Set()
    lines.set(folder, line)
    if (line.size > 0 && !waits) return yield* Effect.fail(new TikTokError('TikTokProfileLocked'))
    const turn = Deferred.makeUnsafe<void>()
    yield* Effect.acquireRelease(
      Effect.sync(() => line.add(turn)),
      () => Effect.sync(() => line.delete(turn) && callFirst(line)),
    )
    callFirst(line)
    yield* Deferred.await(turn)
  })

  return {
    hold,
    make: Effect.fnUntraced(function* (profileId: string) {
      const chrome = findChrome(chosenChrome())
      const folder = join(chrome && isOfSnapStore(chrome) ? rootInSnap : usualRoot, profileId)
      yield* checkOwn(folder)
      yield* tryIo(() => makeForUser(folder))
      if (!(yield* Effect.promise(hasKeyring))) yield* tryIo(() => doWithoutKeyring(folder))
      return folder
    }),
    remove: (folder: string) =>
      Effect.scoped(
        Effect.andThen(
          hold(folder),
          tryIo(() => remove(folder)),
        ),
      ),
  }
}

/** Other users of the computer must not read a sign-in. */
export const makeForUser = (folder: string) => mkdir(folder, { recursive: true, mode: 0o700 })
