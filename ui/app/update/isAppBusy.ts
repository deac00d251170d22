import { invokeAppIsBusy } from '../../client/ipcClient'
import { describeError, logWarn } from '../../client/logging'
import { AREAS } from '../areas'

/** Whether something runs that an update would interrupt. In doubt it does. */
export async function isAppBusy(): Promise<boolean> {
  if (AREAS.some((area) => area.isBusyElsewhere?.())) return true
  try {
    return await invokeAppIsBusy()
  } catch (error) {
    logWarn(`update busy-check failed: ${describeError(error)}`)
    return true
  }
}
