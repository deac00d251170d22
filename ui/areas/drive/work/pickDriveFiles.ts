import { onHostEvent } from '../../../client/ipcClient'
import { connectDrive, DriveApiError, openDrivePicker } from './driveClient'
import { watchWindowReturn } from './watchWindowReturn'

const DRIVE_PICK_TIMEOUT_MS = 600_000

let giveUpLastPick = () => {}

/**
 * Lets the user pick files of their Drive in the browser, and answers their ids. `onReturn` is
 * called when the user comes back without any. They may still go on there: what comes from the
 * browser is for the pick that was opened last.
 */
export async function pickDriveFiles(mimeTypes: string[], onReturn: () => void): Promise<string[]> {
  giveUpLastPick()
  let stopWaiting = () => {}
  const answer = new Promise<string[]>((resolve, reject) => {
    giveUpLastPick = () => resolve([])
    let hasReturned = false
    const fail = (reason: string) => (hasReturned ? resolve([]) : reject(new Error(reason)))

    const unsubscribe = onHostEvent('drive:callback', ({ status, pickedFileIds }) => {
      if (status === 'connected') resolve(pickedFileIds)
      else if (status === 'cancelled') resolve([])
      else fail(status === 'denied' ? status : 'failed')
    })
    const unwatch = watchWindowReturn(() => {
      hasReturned = true
      onReturn()
    })
    const timeout = setTimeout(() => fail('timeout'), DRIVE_PICK_TIMEOUT_MS)
    stopWaiting = () => {
      unsubscribe()
      unwatch()
      clearTimeout(timeout)
    }
    openPicker(mimeTypes).catch(reject)
  })
  return answer.finally(stopWaiting)
}

/** Who hasn't connected their Drive is asked to, and gets to the picker from there. */
async function openPicker(mimeTypes: string[]) {
  try {
    await openDrivePicker(mimeTypes)
  } catch (failure) {
    const isConnected = !(failure instanceof DriveApiError && failure.code === 'NOT_CONNECTED')
    if (isConnected) throw failure
    await connectDrive(true)
  }
}
