import { mkdir, rm, statfs, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { setTimeout } from 'node:timers/promises'
import { connectTo } from './singleInstance'

const LONGEST_WAIT_MS = 5000

/**
 * The profile belongs to this application alone, whose single instance this is. After a kill its
 * browser may still be ending, and would take the new window for its own; and its lock may stay.
 * Answers whether the disk has room for what the browser stores.
 */
export async function prepareProfile(profileDir: string, neededBytes = 20_000_000) {
  await mkdir(join(profileDir, 'Default'), { recursive: true })
  const preferences = JSON.stringify({
    browser: { custom_chrome_frame: false },
    translate: { enabled: false },
  })
  const preferencesFile = join(profileDir, 'Default', 'Preferences')
  await writeFile(preferencesFile, preferences, { flag: 'wx' }).catch(() => {}) // has its own by now

  const giveUpAt = Date.now() + LONGEST_WAIT_MS
  for (;;) {
    const earlier = await connectTo(join(profileDir, 'SingletonSocket'))
    if (!earlier || Date.now() > giveUpAt) break
    earlier.destroy()
    await setTimeout(50)
  }
  for (const file of ['SingletonLock', 'SingletonSocket', 'SingletonCookie']) {
    await rm(join(profileDir, file), { force: true })
  }
  return makeRoom(profileDir, neededBytes)
}

/** A browser that starts on a full disk throws away all that the page has stored. Its caches go first. */
async function makeRoom(profileDir: string, neededBytes: number) {
  const hasRoom = async () => {
    const { bavail, bsize } = await statfs(profileDir)
    return bavail * bsize >= neededBytes
  }
  if (await hasRoom()) return true
  for (const cache of ['Cache', 'Code Cache', 'GPUCache']) {
    await rm(join(profileDir, 'Default', cache), { recursive: true, force: true })
  }
  return hasRoom()
}
