import { AUDIO_EXTENSIONS, AUDIO_TYPES, VIDEO_EXTENSIONS, VIDEO_TYPES } from '../../common/media'
import type { PoolItem } from '../../common/videos'
import { invokeDialogOpen } from '../client/ipcClient'
import { describeError, logError } from '../client/logging'
import { i18n } from '../i18n/i18n'
import { type TakenFiles, usablePaths } from '../kit/usableFiles'

export type MediaKind = 'video' | 'audio'

/** In lower case, without the dot. */
export const MEDIA_EXTENSIONS: Record<MediaKind, readonly string[]> = {
  video: VIDEO_EXTENSIONS.map((extension) => extension.slice(1)),
  audio: AUDIO_EXTENSIONS.map((extension) => extension.slice(1)),
}

/** Some kinds have several names in Google Drive. */
const DRIVE_NAMES: Record<MediaKind, string[]> = {
  video: [
    'video/mp4',
    'video/x-m4v',
    'video/quicktime',
    'video/webm',
    'video/x-msvideo',
    'video/avi',
    'video/x-matroska',
    'video/vnd.dlna.mpeg-tts',
  ],
  audio: [
    'audio/mpeg',
    'audio/wav',
    'audio/x-wav',
    'audio/aac',
    'audio/mp4',
    'audio/x-m4a',
    'audio/ogg',
    'audio/flac',
    'audio/x-flac',
    'audio/opus',
    'audio/x-aiff',
  ],
}

const DRIVE_VIDEOS = [...new Set([...DRIVE_NAMES.video, ...Object.values(VIDEO_TYPES)])]
const DRIVE_SOUNDS = [...new Set([...DRIVE_NAMES.audio, ...Object.values(AUDIO_TYPES)])]
const DRIVE_PHOTOS = [
  ...['png', 'apng', 'jpeg', 'webp', 'avif', 'gif', 'bmp', 'svg+xml', 'heic', 'heif', 'tiff'],
].map((name) => `image/${name}`)

/** What the user may pick there, where names need no ending. */
export const DRIVE_MIME_TYPES = {
  video: DRIVE_VIDEOS,
  audio: DRIVE_SOUNDS,
  /** All of that, and photos. */
  media: [...DRIVE_VIDEOS, ...DRIVE_SOUNDS, ...DRIVE_PHOTOS],
}

const DIALOGS = {
  video: { title: 'workflow.addVideo', name: 'Video' },
  audio: { title: 'workflow.addAudio', name: 'Audio' },
} as const

/** Lets the user choose files of this kind. Answers none when they chose none. */
export function pickMediaFiles(kind: MediaKind): Promise<string[]> {
  const { title, name } = DIALOGS[kind]
  return pickFiles(i18n.t(title), name, { takes: kind, extensions: MEDIA_EXTENSIONS[kind] })
}

/** The same for other files; `name` says in the dialog what they are. */
export async function pickFiles(title: string, name: string, taken: TakenFiles): Promise<string[]> {
  const filter = { name, extensions: [...taken.extensions] }
  try {
    const picked = await invokeDialogOpen({ title, multiple: true, filters: [filter] })
    return picked === null ? [] : usablePaths([picked].flat(), taken)
  } catch (error) {
    logError(`[media] the open dialog failed: ${describeError(error)}`)
    return []
  }
}

/** What is played of an item: its normalised copy while there is one that has all of it. */
export const playedFile = (item: PoolItem) => ({
  name: item.fileName,
  path: (item.normalizedSecs === undefined && item.normalizedPath) || item.originalPath,
})
