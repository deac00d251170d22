import type { ProjectFile } from '../../../../common/projects'
import { mayBeOnTikTok } from '../../../../common/tiktok/outcome'
import { useOpenProject } from '../../../project/activeProject'
import { findTitled, type TitledVideo } from '../../../project/outputs/titledVideos'
import { useWorkflowOutputs } from '../../../project/outputs/workflowOutputs'
import { sourceKeyOfFile } from '../work/postedVideos'
import { useTikTokWork } from '../work/tiktokWork'
import { useActiveDraft } from './useActiveDraft'

export const OTHER_WORKFLOWS = ['batch', 'edited', 'titled', 'composed'] as const

/** Tells whether a video with a title is posted or planned that was made from this file. */
export function useOutWithTitle() {
  const { placeOf, rows } = useTikTokWork()
  const { profileId } = useActiveDraft()
  const isOut = ({ path, file }: TitledVideo) => {
    const sourceKey = file ? sourceKeyOfFile(file) : null
    return ['posted', 'taken'].includes(placeOf(profileId, { path, sourceKey }).kind)
  }
  /** The queue still knows of posts whose file was deleted or made anew since. */
  const isPostedSince = (time: number, path: string) =>
    rows.some(
      (row) =>
        row.videoPath === path && mayBeOnTikTok(row) && Date.parse(row.updatedAt ?? '') > time,
    )
  return ({ modified_at }: ProjectFile, titled: TitledVideo[]): boolean =>
    titled.some((video) => isOut(video) || isPostedSince(modified_at, video.path))
}

/** The same by the path of a video, which another tool may have handed on. */
export function usePathOutWithTitle(): (path: string) => boolean {
  const { dir } = useOpenProject()
  const { data: files = [] } = useWorkflowOutputs(dir, OTHER_WORKFLOWS).listing
  const titledFrom = findTitled(dir, files)
  const isOutWithTitle = useOutWithTitle()
  return (path) => {
    const file = files.find((listed) => listed.path === path)
    return file !== undefined && isOutWithTitle(file, titledFrom(file))
  }
}
