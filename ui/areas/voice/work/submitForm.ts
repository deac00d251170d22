import { LONGEST_REF_TEXT, type UserVoice } from '../../../../common/voice'
import type { PickedRecording } from './recording/referenceClip'
import type { VoiceSubmitForm } from './voiceClient'
import { DESIGN_OPTIONS, type DesignAttribute, type DesignSource } from './voiceDesign'
import type { VoiceSettings } from './voiceSettings'

const NUM_STEP = 32

/** What is asked of the service for a text. */
export function submitFormOf(settings: VoiceSettings): VoiceSubmitForm {
  const { mode, cloneSource, design, text, speed } = settings
  const params = { text, numStep: NUM_STEP, speed }
  if (mode === 'design') return { kind: mode, instruct: buildInstruct(design), ...params }
  const { sourceType, templateId, refAudioKey, refAudioPath } = cloneSource
  if (sourceType === 'template') return { kind: mode, templateId, refAudioPath: '', ...params }
  const refText = cloneSource.refText.trim() || undefined
  return refAudioKey
    ? { kind: mode, refAudioKey, refAudioPath: '', refText, ...params }
    : { kind: mode, refAudioPath, refText, ...params }
}

/** What the voice is to be like, as the service understands it: "Female, Elderly". */
export function buildInstruct(design: DesignSource): string {
  const labelOf = (attribute: DesignAttribute) => {
    const options: Record<string, string> = DESIGN_OPTIONS[attribute]
    return options[design[attribute]]
  }
  return [labelOf('gender'), labelOf('age'), labelOf('pitch')].filter(Boolean).join(', ')
}

export type VoiceSourceProblem =
  'voiceBatch.needVoice' | 'voiceBatch.needConfirm' | 'voice.clone.refTextTooLong'

/**
 * Why there is no voice to read with; null when there is. `voices` are those that the user keeps, as far as
 * is known.
 */
export function voiceSourceProblem(
  { mode, cloneSource, design }: VoiceSettings,
  recording: PickedRecording | null,
  voices: UserVoice[] | undefined,
): VoiceSourceProblem | null {
  const orChoose = (isReady: boolean) => (isReady ? null : 'voiceBatch.needVoice')
  if (mode === 'design') return orChoose(buildInstruct(design) !== '')
  const { sourceType, templateId, userVoiceId, refAudioPath, refAudioKey, refText } = cloneSource
  if (sourceType === 'template') return orChoose(templateId !== '')
  if (sourceType === 'user') {
    const isChosen = userVoiceId !== '' && refAudioPath + refAudioKey !== ''
    // It may have been removed elsewhere, or be somebody else's.
    return orChoose(isChosen && voices?.some(({ id }) => id === userVoiceId) !== false)
  }
  if (refAudioPath === '' || recording?.probe.status !== 'ok') return 'voiceBatch.needVoice'
  if (refText.length > LONGEST_REF_TEXT) return 'voice.clone.refTextTooLong'
  return refText.trim() === '' || recording.isConfirmed ? null : 'voiceBatch.needConfirm'
}
