import type { EditorClip, SavedAsset } from '../../../../common/editor'
import { endOf } from './clipTimes'
import { CLIP_MIN_SEC, trimClipEdge } from './cutClips'
import { type EditorDocument, findAsset, findTrack, isLocked } from './editorDocument'
import { heardClips, shownClips } from './shownClips'

/** In their folder, or by their names where a project has copies of them. */
const OWN_VOICE = /[\\/](?:voices[\\/][^\\/]+|voice_[\w-]+\.wav)$/

/** Whether a file is one of the application's own voices: of no other sound it is known that it speaks. */
export const isVoice = ({ kind, filePath }: Pick<SavedAsset, 'kind' | 'filePath'>): boolean =>
  kind === 'audio' && OWN_VOICE.test(filePath ?? '')

/** A song is mostly longer, and what somebody has recorded for a short video is not. */
const LONGEST_RECORDING_SEC = 60

export function soundKindOf(asset: SavedAsset): 'voice' | 'recording' | 'song' {
  if (isVoice(asset)) return 'voice'
  return asset.durationSec > LONGEST_RECORDING_SEC ? 'song' : 'recording'
}

/** Where the last film, photo, text or shape ends; 0 when there is none. */
export const pictureEndSec = (document: EditorDocument): number =>
  Math.max(0, ...shownClips(document).map(({ clip }) => endOf(clip)))

const SOFT_END_SEC = 1.5

/** Lets music go softly with the last picture, or with the voice where that speaks for longer. */
export function endMusic(document: EditorDocument): EditorDocument {
  const speaks = ({ assetId }: EditorClip) => {
    const file = findAsset(document, assetId)
    return file !== undefined && isVoice(file)
  }
  const voices = heardClips(document).filter(({ clip }) => speaks(clip))
  const end = Math.max(pictureEndSec(document), ...voices.map(({ clip }) => endOf(clip)))
  const clips = document.clips.flatMap((clip) => {
    const isSound = findTrack(document, clip.trackId)?.kind === 'audio'
    if (!isSound || speaks(clip) || isLocked(document, clip) || endOf(clip) <= end) return clip
    if (clip.startSec > end - CLIP_MIN_SEC) return []
    const cut = trimClipEdge(document, clip, 'end', end)
    return { ...cut, fadeOutSec: Math.min(SOFT_END_SEC, cut.durationSec) }
  })
  return { ...document, clips }
}
