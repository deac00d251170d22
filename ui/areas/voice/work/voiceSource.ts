import type { UserVoice } from '../../../../common/voice'

/** Whose voice reads. Every other choice replaces it whole, so nothing of the one before remains. */
export interface VoiceSource {
  /** A sample of the service's, a voice that the user keeps, or a recording that they bring now. */
  sourceType: 'template' | 'user' | 'upload'
  templateId: string
  templateName: string
  userVoiceId: string
  /** Of a recording on this computer. */
  refAudioPath: string
  /** Names a recording that the service has. */
  refAudioKey: string
  /** What is said in the recording. */
  refText: string
}

export const DEFAULT_VOICE_SOURCE: VoiceSource = {
  sourceType: 'template',
  templateId: '',
  templateName: '',
  userVoiceId: '',
  refAudioPath: '',
  refAudioKey: '',
  refText: '',
}

/** The choice of a voice that the user keeps. */
export const ownVoice = ({ id, refAudioKey, refText }: UserVoice): VoiceSource => ({
  ...DEFAULT_VOICE_SOURCE,
  sourceType: 'user',
  userVoiceId: id,
  refAudioKey,
  refText,
})

/** The three ways to a voice, in the order of their tabs. */
export const VOICE_GEN_MODES = ['design', 'template', 'mine'] as const
export type VoiceGenMode = (typeof VOICE_GEN_MODES)[number]
