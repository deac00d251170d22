import { useEffect } from 'react'
import type { ProjectFile } from '../../../../common/projects'
import { useWorkflowOutputs } from '../../../project/outputs/workflowOutputs'

const EDITED = ['edited'] as const

const folderOf = ({ path }: ProjectFile) => path.replace(/[\\/][^\\/]*$/, '')

/**
 * The clips that were saved after this time, in milliseconds since the epoch: the latest videos first,
 * and the parts of each in their order.
 */
export function useSceneClipOutputs(
  projectDir: string,
  resetAt: number,
  isExporting: boolean,
): ProjectFile[] {
  const { videos, listing } = useWorkflowOutputs(projectDir, EDITED)
  const { refetch } = listing
  useEffect(() => {
    if (isExporting) return () => void refetch() // as soon as it has ended
  }, [isExporting, refetch])

  const clips = videos.filter(({ modified_at }) => modified_at > resetAt)
  const folders = [...new Set(clips.map(folderOf))]
  const place = (clip: ProjectFile) => folders.indexOf(folderOf(clip))
  return clips.toSorted(
    (one, other) =>
      place(one) - place(other) || one.name.localeCompare(other.name, 'en', { numeric: true }),
  )
}
