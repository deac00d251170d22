import { useOpenProject } from '../../../project/activeProject'
import { findTitled, type TitledVideo } from '../../../project/outputs/titledVideos'
import { useWorkflowOutputs } from '../../../project/outputs/workflowOutputs'
import { sourceKeyOfFile } from '../work/postedVideos'
import { useTikTokWork } from '../work/tiktokWork'
import { useActiveDraft } from './useActiveDraft'

export const OTHER_WORKFLOWS = ['batch', 'edited', 'titled', 'composed'] as const

/** Tells whether one of these videos with titles, which were made from a file, is posted or planned. */
export function useOutWithTitle() {
  const { placeOf } = useTikTokWork()
  const { profileId } = useActiveDraft()
  return (titled: TitledVideo[]): boolean =>
    titled.some(({ path, file }) => {
      const sourceKey = file ? sourceKeyOfFile(file) : null
      return ['posted', 'taken'].includes(placeOf(profileId, { path, sourceKey }).kind)
    })
}

/** The same by the path of a video, which another tool may have handed on. */
export function usePathOutWithTitle(): (path: string) => boolean {
  const { dir } = useOpenProject()
  const { data: files = [] } = useWorkflowOutputs(dir, OTHER_WORKFLOWS).listing
  const titledFrom = findTitled(dir, files)
  const isOutWithTitle = useOutWithTitle()
  return (path) => {
    const file = files.find((listed) => listed.path === path)
    return file !== undefined && isOutWithTitle(titledFrom(file))
  }
}
