import type { Speak } from '../../common/speaker'
import { filesInMemory, type StoredFiles } from '../storedFiles'

/** What only Node.js can do for the voices. */
export interface VoiceSurroundings {
  /** Where the files are sent and fetched. */
  address(): Promise<string>
  files: StoredFiles
  /** Null where no program of the computer can speak. */
  findSpeaker(): Promise<Speak | null>
}

export const insideAPage = (): VoiceSurroundings => ({
  address: async () => 'https://localhost',
  files: filesInMemory(),
  findSpeaker: async () => null,
})
