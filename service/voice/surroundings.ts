import type { Speaker } from '../../common/speaker'
import { filesInMemory, type StoredFiles } from '../storedFiles'
import { hum } from './sound'

/** What only Node.js can do for the voices. */
export interface VoiceSurroundings extends Speaker {
  /** Where the files are sent and fetched. */
  address(): Promise<string>
  files: StoredFiles
}

export const insideAPage = (): VoiceSurroundings => ({
  address: async () => 'https://localhost',
  files: filesInMemory(),
  speak: hum,
})
