import { log } from '../../lib/log'

/** Keeps the computer from suspending the application while at least one upload runs. */
export function uploadPowerGuard(keepAwake: () => () => void) {
  let uploads = 0
  let letSleep: (() => void) | undefined
  return {
    acquireUploadPower() {
      uploads++
      if (letSleep) return
      letSleep = keepAwake()
      log.info('[power] app-suspension prevention ON (active upload)')
    },
    releaseUploadPower() {
      uploads = Math.max(0, uploads - 1)
      if (uploads > 0 || !letSleep) return
      letSleep()
      letSleep = undefined
      log.info('[power] app-suspension prevention OFF')
    },
  }
}
