import { addAssetClips } from '../../document/assetClips'
import { type EditorDocument, libraryOf, select } from '../../document/editorDocument'
import { endMusic } from '../../document/sounds'

/** The films and photos that a video can begin with, in the order in which they were imported. */
export const picturesOf = (document: EditorDocument): string[] =>
  libraryOf(document).flatMap(({ id, kind, fault }) => (kind === 'audio' || fault ? [] : id))

/**
 * Makes a first video of all films and photos. Where there is one sound only, nobody has to choose it. A song
 * ends with the pictures, or the video would go on in black; a voice is left whole.
 */
export function layOutLibrary(document: EditorDocument): EditorDocument {
  const start = { trackId: undefined, sec: 0 }
  const pictures = addAssetClips(document, picturesOf(document), start)
  const [sound, ...others] = libraryOf(document).filter(
    ({ kind, fault }) => kind === 'audio' && !fault,
  )
  if (!sound || others.length > 0) return pictures
  const all = addAssetClips(pictures, [sound.id], start)
  return select(endMusic(all), pictures.selectedClipIds)
}
