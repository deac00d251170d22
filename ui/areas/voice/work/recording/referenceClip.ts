import { MEDIA_EXTENSIONS } from '../../../../media/mediaFiles'

/** What most recordings are. */
const USUAL_EXTENSIONS = [
  ...['wav', 'mp3', 'm4a', 'flac', 'ogg', 'webm'],
  ...['mp4', 'mov', 'm4v', 'mkv', 'avi'],
]

/** Of the files that a voice can be taken from; in lower case, without the dot. */
export const REF_AUDIO_EXTENSIONS: readonly string[] = [
  ...new Set([...USUAL_EXTENSIONS, ...Object.values(MEDIA_EXTENSIONS).flat()]),
]

/** How far the recording is that the user brings for a voice of their own. */
export type ReferenceProbe =
  | { status: 'probing'; path: string }
  | { status: 'error'; error: { path: string; messageKey: ReferenceProblem } }
  | { status: 'ok'; info: { path: string; sizeBytes: number; durationSeconds: number } }

/** Each has its text in the catalogues. */
export type ReferenceProblem =
  `voice.clone.${'audioProbeFailed' | 'videoNoAudio' | 'audioTooShort' | 'videoExtractFailed' | 'audioTrimFailed' | 'audioTooLarge'}`

/** The recording that the user has picked last. Its clip may be ready only after they have left the screen. */
export interface PickedRecording {
  id: string
  path: string
  probe: ReferenceProbe
  /** How much of the model for speech is there, from 0 to 1. */
  modelShare: number
  /** What is in the form by itself: where it still is, the next clip may replace it. */
  filledIn: { path: string; text: string }
  /** The user has said that the text is what the recording says. */
  isConfirmed: boolean
}
