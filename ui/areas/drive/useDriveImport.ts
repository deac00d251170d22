import { useRef, useState } from 'react'
import { describeError, logError } from '../../client/logging'
import { driveErrorKey } from './work/driveProblem'
import { type DriveImportProgress, importFromDrive, type MissingFile } from './work/importFromDrive'

export interface DriveImport {
  /** Null while there is nothing to wait for. */
  progress: DriveImportProgress | null
  /** The files that did not come. */
  failed: MissingFile[]
  start(): Promise<void>
}

/** Imports files of the user's Drive; `mimeTypes` is what they may pick. */
export function useDriveImport(
  mimeTypes: string[],
  onSelect: (paths: string[]) => void,
): DriveImport {
  const [progress, setProgress] = useState<DriveImportProgress | null>(null)
  const [failed, setFailed] = useState<MissingFile[]>([])
  const lastStart = useRef(0)

  async function start() {
    const thisStart = ++lastStart.current
    const show = (progress: DriveImportProgress | null, failed: MissingFile[] = []) => {
      // An earlier import may end only now.
      if (thisStart !== lastStart.current) return
      setProgress(progress)
      setFailed(failed)
    }
    try {
      const { paths, failed } = await importFromDrive(show, mimeTypes)
      show(null, failed)
      if (paths.length > 0) onSelect(paths)
    } catch (failure) {
      logError(`[drive] import failed: ${describeError(failure)}`)
      const isDenied = describeError(failure) === 'denied'
      show(null, isDenied ? [] : [{ name: null, problem: driveErrorKey(failure) }])
    }
  }
  return { progress, failed, start }
}
