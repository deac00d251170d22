import { DRIVE_MIME_TYPES } from '../../media/mediaFiles'
import { useOpenProject } from '../../project/activeProject'
import { saveInBackground } from '../../project/backgroundSaves'
import { type DriveImport, useDriveImport } from './useDriveImport'

/**
 * Imports files of the user's Drive for `place` in the open project. That may be closed by the time they
 * arrive, or its folder may be gone or moved.
 */
export function useProjectDriveImport(
  type: keyof typeof DRIVE_MIME_TYPES,
  place: string,
  add: (projectDir: string, paths: string[]) => Promise<void>,
): DriveImport {
  const { dir } = useOpenProject()
  return useDriveImport(DRIVE_MIME_TYPES[type], (paths) =>
    saveInBackground({
      projectDir: dir,
      name: `${place} ${paths}`,
      text: JSON.stringify(paths),
      store: (latestDir, latest) => add(latestDir, JSON.parse(latest)),
    }),
  )
}
