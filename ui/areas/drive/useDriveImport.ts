import { useRef, useState } from 'react'
import { describeError, logError } from '../../client/logging'
import { type DriveProblem, driveErrorKey } from './driveProblem'
import { type DriveImportProgress, importFromDrive } from './importFromDrive'

export interface DriveImport {
  /** Null while there is nothing to wait for. */
  progress: DriveImportProgress | null
  problem: DriveProblem | null
  start(): Promise<void>
}

/** Imports files of the user's Drive; `mimeTypes` is what they may pick. */
export function useDriveImport(
  mimeTypes: string[],
  onSelect: (paths: string[]) => void,
): DriveImport {
  const [progress, setProgress] = useState<DriveImportProgress | null>(null)
  const [problem, setProblem] = useState<DriveProblem | null>(null)
  const lastStart = useRef(0)

  async function start() {
    const thisStart = ++lastStart.current
    const show = (progress: DriveImportProgress | null, problem: DriveProblem | null = null) => {
      // An earlier import may end only now.
      if (thisStart !== lastStart.current) return
      setProgress(progress)
      setProblem(problem)
    }
    try {
      const { paths, failed } = await importFromDrive(show, mimeTypes)
      show(null, failed.length > 0 ? 'settings.driveImportFailed' : null)
      if (paths.length > 0) onSelect(paths)
    } catch (failure) {
      logError(`[drive] import failed: ${describeError(failure)}`)
      show(null, describeError(failure) === 'denied' ? null : driveErrorKey(failure))
    }
  }
  return { progress, problem, start }
}
