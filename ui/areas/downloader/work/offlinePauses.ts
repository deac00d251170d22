import { pause } from '../../../online/pause'

const FIRST_PAUSE_MS = 3000
const LONGEST_PAUSE_MS = 180_000

/** Between the tries of what waits for the internet connection: seconds at first, minutes later. */
export function makeOfflinePauses() {
  let lengthMs = FIRST_PAUSE_MS
  let current = new AbortController()
  return {
    async pass() {
      current = new AbortController()
      await pause(lengthMs, current.signal).then(
        () => {
          lengthMs = Math.min(1.5 * lengthMs, LONGEST_PAUSE_MS)
        },
        () => {},
      )
    },
    /** Ends the current one, for a try may be worth it. */
    startOver() {
      lengthMs = FIRST_PAUSE_MS
      current.abort()
    },
  }
}
