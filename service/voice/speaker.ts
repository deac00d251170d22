import type { Speak, Speech } from '../../common/speaker'
import { hum } from './sound'

export type Speaker = ReturnType<typeof createSpeaker>

/** Reads aloud with what the computer has for that. */
export const createSpeaker = (findSpeaker: () => Promise<Speak | null>) => ({
  /** By what the screen knows that these are no voices of a published service. */
  standIn: async () => ((await findSpeaker()) ? 'voice' : 'sound'),
  async speak(speech: Speech, signal?: AbortSignal) {
    const speak = await findSpeaker()
    return speak ? speak(speech, signal) : hum(speech)
  },
})
