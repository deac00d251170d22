export type MediaKind = 'video' | 'audio'

/** In lower case, without the dot. */
export const MEDIA_EXTENSIONS: Record<MediaKind, readonly string[]> = {
  video: ['mp4', 'mov', 'webm', 'avi', 'mkv'],
  audio: ['mp3', 'wav', 'aac', 'm4a', 'ogg', 'flac'],
}
