import type { EditorClip } from '../../../../../common/editor'
import { pictureSecAt } from '../../../../../common/editor/frames'
import type { EditorAsset } from '../../document/editorDocument'
import { findPicture } from './clipPictures'
import type { Films } from './films'
import { openPhoto } from './photos'
import type { PictureSize } from './shrinkPicture'

/** Of a few megabytes each. */
const MOST_KEPT = 24

/** A file may be gone meanwhile; it is tried again the next time. */
const NOTHING = { from: Number.NaN, to: Number.NaN, picture: null }

interface KeptPicture {
  file: string
  from: number
  to: number
  picture: ImageBitmap | null
}

/** What clips show in single frames. The last ones are kept, for the user changes other things meanwhile. */
export function keepStills(films: Films) {
  let kept: KeptPicture[] = []

  async function find(path: string, asset: EditorAsset, sec: number, size: PictureSize) {
    if (asset.kind === 'image') {
      return { from: Number.NEGATIVE_INFINITY, to: Infinity, picture: await openPhoto(path, size) }
    }
    const { film, giveBack } = films.lend(path)
    try {
      const found = await findPicture(await film, sec, size)
      return found ?? { from: sec, to: sec, picture: null }
    } finally {
      giveBack()
    }
  }

  return {
    async of(clip: EditorClip, asset: EditorAsset, frame: number, size: PictureSize) {
      const { filePath, fault } = asset
      if (!filePath || fault) return null
      const file = `${size.width} ${size.height} ${filePath}`
      const sec = pictureSecAt(clip, frame)
      const isOn = (one: KeptPicture) =>
        one.file === file && (one.from === sec || (one.from <= sec && sec < one.to))
      const known = kept.find(isOn)
      const found = known ?? (await find(filePath, asset, sec, size).catch(() => NOTHING))
      const own = { ...found, file }
      kept = [...kept.filter((one) => one !== known), own].slice(-MOST_KEPT)
      return own.picture
    },
    /** Some films look different now. */
    forget() {
      kept = []
    },
  }
}
