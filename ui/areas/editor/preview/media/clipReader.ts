/*
 * Gives photos, frozen pictures and running films the same PictureReader. readClip returns one at
 * once and opens the file meanwhile; until that is done, take gives undefined, which means not
 * yet, while null means that there is no picture.
 */
import type { EditorClip } from '../../../../../common/editor'
import { pictureSecAt } from '../../../../../common/editor/frames'
import type { EditorAsset } from '../../document/editorDocument'
import { findPicture, type PictureReader, readPictures } from './clipPictures'
import type { Films } from './films'
import { openPhoto } from './photos'
import type { PictureSize } from './shrinkPicture'

const stillReader = (picture: ImageBitmap | null): PictureReader => ({
  take: () => picture,
  close: () => picture?.close(),
})

/** Reads what a clip shows while it plays, from a frame on. */
export function readClip(
  films: Films,
  clip: EditorClip,
  asset: EditorAsset,
  from: number,
  size: PictureSize,
): PictureReader {
  let reader: PictureReader | undefined
  // A failure to open becomes a reader without a picture, so nobody waits for it forever.
  const opened = openReader(films, clip, asset, from, size).catch(() => stillReader(null))
  opened.then((own) => {
    reader = own
  })
  return {
    take: (frame) => reader?.take(frame),
    // When closed before it is open, this waits for the reader and closes it then, so that its
    // pictures are still released.
    close: () => void opened.then((own) => own.close()),
  }
}

async function openReader(
  films: Films,
  clip: EditorClip,
  { filePath, fault, kind }: EditorAsset,
  from: number,
  size: PictureSize,
): Promise<PictureReader> {
  if (!filePath || fault) return stillReader(null)
  if (kind === 'image') return stillReader(await openPhoto(filePath, size))
  const { film, giveBack } = films.lend(filePath)
  if (clip.freeze) {
    const found = await findPicture(await film, pictureSecAt(clip, from), size)
    giveBack()
    return stillReader(found?.picture ?? null)
  }
  const reader = readPictures(await film, clip, from, size)
  return {
    take: reader.take,
    // The film goes back last, since that may close the file.
    close() {
      reader.close()
      giveBack()
    },
  }
}
