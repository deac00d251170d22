import { DEFAULT_CLIP_TRANSFORM, type EditorClip } from '../../../../common/editor'
import type { EditorAsset, EditorDocument } from '../document/editorDocument'
import { createTrack } from '../document/tracks'

/** An hour of film, a song of three minutes and a photo. */
export const SAMPLE_ASSETS: EditorAsset[] = [
  {
    id: 'film',
    name: 'film.mp4',
    kind: 'video',
    filePath: '/clips/film.mp4',
    ...size(3600),
  },
  { id: 'song', name: 'song.mp3', kind: 'audio', filePath: '/clips/song.mp3', ...size(180) },
  {
    id: 'photo',
    name: 'photo.jpg',
    kind: 'image',
    filePath: '/clips/photo.jpg',
    ...size(5),
  },
]

function size(durationSec: number) {
  return { durationSec, width: 1080, height: 1920 }
}

/** Of the film, from its first second, on the lane `v1`. */
export function sampleClip(
  id: string,
  startSec: number,
  durationSec: number,
  own?: Partial<EditorClip>,
) {
  const clip: EditorClip = {
    id,
    trackId: 'v1',
    assetId: 'film',
    startSec,
    durationSec,
    inSec: 0,
    outSec: durationSec,
    transform: DEFAULT_CLIP_TRANSFORM,
    volume: 1,
    speed: 1,
    fadeInSec: 0,
    fadeOutSec: 0,
    ...own,
  }
  return clip
}

/** With the lanes `v1` and `a1`. */
export const sampleDocument = (
  clips: EditorClip[],
  own?: Partial<EditorDocument>,
): EditorDocument => ({
  tracks: [
    { ...createTrack('visual', 1), id: 'v1' },
    { ...createTrack('audio', 1), id: 'a1' },
  ],
  clips,
  assets: SAMPLE_ASSETS,
  removedAssetIds: [],
  selectedClipIds: [],
  ...own,
})
