import { pitchOf } from '../../common/sound'
import type { SpokenVoice } from '../../common/speaker'
import { designedVoice } from '../../common/spokenVoices'

/** Between the voices of men and women. */
const MIDDLE_HZ = 160

/** A voice as high as that of a recording. */
export async function clonedVoice(recording: Blob): Promise<SpokenVoice> {
  const pitchHz = await pitchOf(recording)
  return pitchHz ? { isFemale: pitchHz > MIDDLE_HZ, isOld: false, pitchHz } : designedVoice('')
}

export const sampleText = (name: string) =>
  `Xin chào, ${name} đây! Bạn cứ viết kịch bản, còn phần đọc để ${name} lo nhé.`
