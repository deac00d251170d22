import { invokeFsReaddir } from '../../../client/ipcClient'
import { videoIdIn } from './downloadJobs'

/** The ids of the videos in a folder. Its files tell, for users clear the list of downloads. */
export const listSavedVideos = async (folder: string): Promise<string[]> =>
  (await invokeFsReaddir(folder)).flatMap((name) => videoIdIn(name) ?? [])
