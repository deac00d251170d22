import { invokeDialogOpen } from '../../../client/ipcClient'
import { i18n } from '../../../i18n/i18n'
import { extensionOf } from '../../../kit/format'
import { mediaUrl } from '../../../kit/localFiles'
import { toDataUrl } from '../../../kit/toDataUrl'

const TYPES: Partial<Record<string, string>> = {
  png: 'image/png',
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  webp: 'image/webp',
  svg: 'image/svg+xml',
}

/** Answers the path of an image that the user has chosen; null when they chose none. */
export async function pickImageFile(): Promise<string | null> {
  const path = await invokeDialogOpen({
    title: i18n.t('autoThumbnail.freeform.addImage'),
    filters: [{ name: 'Images', extensions: Object.keys(TYPES) }],
  })
  return typeof path === 'string' ? path : null
}

/**
 * The image as it is kept in a design: itself, or smaller where a side has more than `most` pixels. A
 * drawing is made as large as that, for it has no pixels of its own.
 */
export async function importImageFile(path: string, most: number): Promise<string> {
  const bytes = await (await fetch(mediaUrl(path))).blob()
  const type = TYPES[extensionOf(path)] ?? ''
  const file = new Blob([bytes], { type })
  const image = Object.assign(new Image(), { src: URL.createObjectURL(file) })
  try {
    await image.decode()
    const isDrawing = type === TYPES.svg
    const [width, height] = [image.naturalWidth || most, image.naturalHeight || most]
    const fit = most / Math.max(width, height)
    if (fit >= 1 && !isDrawing) return await toDataUrl(file)
    const canvas = Object.assign(document.createElement('canvas'), {
      width: Math.max(1, Math.round(width * fit)),
      height: Math.max(1, Math.round(height * fit)),
    })
    canvas.getContext('2d')?.drawImage(image, 0, 0, canvas.width, canvas.height)
    // As a PNG, a photo would take many times as much room.
    return canvas.toDataURL(isDrawing ? TYPES.png : type, 0.92)
  } finally {
    URL.revokeObjectURL(image.src)
  }
}
