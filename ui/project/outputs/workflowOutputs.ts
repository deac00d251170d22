import { useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { EDITED_VIDEOS_DIR, type ProjectFile, VIDEOS_DIR } from '../../../common/projects'
import {
  hostPathSeparator,
  invokeFsReaddir,
  invokeFsStat,
  invokeListProjectFiles,
  joinHostPath,
} from '../../client/ipcClient'
import { freshQueryOptions } from '../../client/queryClient'

/** Where videos of a project come from: batches, the editing of scenes, the adding of titles. */
export type OutputSource = 'batch' | 'edited' | 'titled'

const OUTPUT_FOLDERS: Record<OutputSource, string> = {
  batch: VIDEOS_DIR,
  edited: EDITED_VIDEOS_DIR,
  titled: 'title-card',
}

/** The videos that the project's tools have made, newest first. */
async function listWorkflowVideos(projectDir: string): Promise<ProjectFile[]> {
  await invokeFsStat(projectDir) // of a folder out of reach, the host lists no files either
  const edited = joinHostPath(projectDir, OUTPUT_FOLDERS.edited)
  // Scenes have a folder for each video that they were cut from.
  const editedOfEach = (await invokeFsReaddir(edited)).map((name) => joinHostPath(edited, name))
  const titled = joinHostPath(projectDir, OUTPUT_FOLDERS.titled)
  const { outputs } = await invokeListProjectFiles(projectDir, [edited, ...editedOfEach, titled])
  return outputs.filter((file) => file.file_type === 'video')
}

/** The videos of one source at a time; the first one until the user chooses another. */
export function useWorkflowOutputs(projectDir: string, sources: readonly OutputSource[]) {
  const [chosen, chooseSource] = useState(sources[0] ?? 'batch')
  const listing = useQuery({
    queryKey: ['workflow-outputs', projectDir],
    queryFn: () => listWorkflowVideos(projectDir),
    ...freshQueryOptions,
  })
  const folder = joinHostPath(projectDir, OUTPUT_FOLDERS[chosen]) + hostPathSeparator()
  return {
    source: chosen,
    chooseSource,
    listing,
    videos: listing.data?.filter(({ path }) => path.startsWith(folder)) ?? [],
  }
}
