import { setTimeout } from 'node:timers/promises'

/** What takes longer most likely waits for a drive that doesn't answer, and would never end. */
export const LONGEST_FILE_WORK_MS = 60_000

const LOOK_EVERY_MS = 50

const isUnderWay = () => process.getActiveResourcesInfo().some((kind) => kind.startsWith('FSReq'))

/** Waits until nothing here works on files any more; false when a drive had to be given up. */
export async function filesAtRest() {
  for (let waitedMs = 0; isUnderWay(); waitedMs += LOOK_EVERY_MS) {
    if (waitedMs >= LONGEST_FILE_WORK_MS) return false
    await setTimeout(LOOK_EVERY_MS)
  }
  return true
}
