import type { ProjectFile } from '../../../../common/projects'
import { folderOf } from '../../../kit/format'
import { useOutputsSince } from '../../../project/outputs/workflowOutputs'

/**
 * The clips that were saved after this time, in milliseconds since the epoch: the latest videos first,
 * and the parts of each in their order.
 */
export function useSceneClipOutputs(
  projectDir: string,
  resetAt: number,
  isExporting: boolean,
): ProjectFile[] {
  const clips = useOutputsSince(projectDir, 'edited', resetAt, isExporting)
  const folders = [...new Set(clips.map(({ path }) => folderOf(path)))]
  const place = (clip: ProjectFile) => folders.indexOf(folderOf(clip.path))
  return clips.toSorted(
    (one, other) =>
      place(one) - place(other) || one.name.localeCompare(other.name, 'en', { numeric: true }),
  )
}
