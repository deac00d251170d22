import { useQuery } from '@tanstack/react-query'
import { useEffect, useState } from 'react'
import { type ProjectFile, VIDEOS_DIR } from '../../../common/projects'
import {
  hostPathSeparator,
  invokeFsReaddir,
  invokeFsStat,
  invokeListProjectFiles,
  joinHostPath,
} from '../../client/ipcClient'
import { freshQueryOptions } from '../../client/queryClient'
import { type OutputFolder, type OutputSource, useAreas } from '../area'

/** Of all lists of videos that tools have made. */
export const outputsKey = 'workflow-outputs'

export function useOutputFolders(): OutputFolder[] {
  return useAreas().flatMap(({ outputs }) => outputs ?? [])
}

/** The videos that the project's tools have made, newest first. */
export async function listWorkflowVideos(
  projectDir: string,
  folders: OutputFolder[],
): Promise<ProjectFile[]> {
  await invokeFsStat(projectDir) // of a folder out of reach, the host lists no files either
  const others = folders.filter(({ folder }) => folder !== VIDEOS_DIR) // the host always lists that
  const dirs = others.map(async ({ folder, hasFolders }) => {
    const dir = joinHostPath(projectDir, folder)
    const names = hasFolders ? await invokeFsReaddir(dir) : []
    return [dir, ...names.map((name) => joinHostPath(dir, name))]
  })
  const { outputs } = await invokeListProjectFiles(projectDir, (await Promise.all(dirs)).flat())
  // Where a drive has no links, an empty file holds a video's name for a moment, or for good after a crash.
  return outputs.filter((file) => file.file_type === 'video' && file.size > 0)
}

/**
 * The videos of one source at a time. Of several, the user sees first where something was made last: the source is
 * null until that is known, and then stays until they choose another.
 */
export function useWorkflowOutputs(projectDir: string, sources: readonly OutputSource[]) {
  const folders = useOutputFolders()
  const [first = 'batch', ...others] = sources
  const [chosen, chooseSource] = useState(others.length > 0 ? null : first)
  const listing = useQuery({
    queryKey: [outputsKey, projectDir],
    queryFn: () => listWorkflowVideos(projectDir, folders),
    ...freshQueryOptions,
  })

  function videosOf(source: OutputSource) {
    const folder = folders.find((output) => output.source === source)?.folder ?? VIDEOS_DIR
    const start = joinHostPath(projectDir, folder) + hostPathSeparator()
    return listing.data?.filter(({ path }) => path.startsWith(start)) ?? []
  }

  // A list that was read earlier doesn't have the latest videos.
  if (chosen === null && listing.isSuccess && listing.isFetchedAfterMount) {
    const madeAt = (source: OutputSource) => videosOf(source)[0]?.modified_at ?? -Infinity
    chooseSource(others.reduce((one, other) => (madeAt(other) > madeAt(one) ? other : one), first))
  }
  return { source: chosen, chooseSource, listing, videos: chosen ? videosOf(chosen) : [] }
}

/**
 * The videos of a source, newest first. They are listed anew when an export has ended, and when the user comes
 * back from another program. Until that export is in the list, it is not `current`.
 */
export function useOutputs(projectDir: string, source: OutputSource, isExporting: boolean) {
  const { videos, listing } = useWorkflowOutputs(projectDir, [source])
  const { refetch } = listing
  const [isCurrent, setCurrent] = useState(false)
  useEffect(() => {
    if (isExporting) return
    let isOver = false
    const list = async () => {
      await refetch()
      if (!isOver) setCurrent(true)
    }
    list()
    addEventListener('focus', list)
    return () => {
      isOver = true
      setCurrent(false)
      removeEventListener('focus', list)
    }
  }, [isExporting, refetch])
  return { videos, isCurrent }
}

/** Those that were made after this time, in milliseconds since the epoch. */
export const useOutputsSince = (
  projectDir: string,
  source: OutputSource,
  since: number,
  isExporting: boolean,
): ProjectFile[] =>
  useOutputs(projectDir, source, isExporting).videos.filter(
    ({ modified_at }) => modified_at > since,
  )
