import { addAssetClip, addAssetClips } from '../../document/assetClips'
import {
  type EditorAsset,
  type EditorDocument,
  libraryOf,
  select,
} from '../../document/editorDocument'
import { endMusic, soundKindOf } from '../../document/sounds'

/** The films and photos that a video can begin with, in the order in which they were imported. */
export const picturesOf = (document: EditorDocument): string[] =>
  libraryOf(document).flatMap(({ id, kind, fault }) => (kind === 'audio' || fault ? [] : id))

/**
 * Makes a first video of all films and photos. Where there is one song only, or one voice, nobody has to choose it.
 * A song ends with the pictures, or the video would go on in black; a voice is left whole.
 */
export function layOutLibrary(document: EditorDocument): EditorDocument {
  const start = { trackId: undefined, sec: 0 }
  const pictures = addAssetClips(document, picturesOf(document), start)
  const sounds = libraryOf(document).filter(({ kind, fault }) => kind === 'audio' && !fault)
  const isSong = (sound: EditorAsset) => soundKindOf(sound) === 'song'
  const [song, ...otherSongs] = sounds.filter(isSong)
  const [voice, ...otherVoices] = sounds.filter((sound) => !isSong(sound))
  let all = pictures
  if (song && otherSongs.length === 0) all = endMusic(addAssetClip(all, song.id))
  if (voice && otherVoices.length === 0) all = addAssetClip(all, voice.id)
  return select(all, pictures.selectedClipIds)
}
