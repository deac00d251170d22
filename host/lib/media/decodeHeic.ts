import { readFile, writeFile } from 'node:fs/promises'
import load from 'libheif-js/libheif-wasm/libheif-bundle.js'

export interface HeicJob {
  path: string
  output: string
}

export interface HeicPixels {
  width: number
  height: number
  /** Each pixel has a fourth byte, which tells how opaque it is. */
  isClear: boolean
  /** What their colours mean: those of phones are richer than usual ones. Empty where the photo doesn't tell. */
  profile: Uint8Array
}

/** Writes the pixels of a phone's photo, upright. Answers null where it is damaged. */
export async function decodeHeic({ path, output }: HeicJob): Promise<HeicPixels | null> {
  const file = await readFile(path)
  const heif = load() // each time anew, for its memory never shrinks
  const context = heif.heif_context_alloc()
  heif.heif_context_read_from_memory(context, file)
  const photo = heif.heif_js_context_get_primary_image_handle(context)
  if (photo.code) return null

  const isClear = heif.heif_image_handle_has_alpha_channel(photo) !== 0
  const { heif_chroma_interleaved_RGB, heif_chroma_interleaved_RGBA } = heif.heif_chroma
  const { channels } = heif.heif_js_decode_image2(
    photo,
    heif.heif_colorspace.heif_colorspace_RGB,
    isClear ? heif_chroma_interleaved_RGBA : heif_chroma_interleaved_RGB,
  )
  const [picture] = channels ?? []
  if (!picture) return null

  const { width, height, stride, data } = picture
  const row = (isClear ? 4 : 3) * width
  for (let y = 1; y < height; y++) data.copyWithin(y * row, y * stride, y * stride + row)
  await writeFile(output, data.subarray(0, height * row))
  return { width, height, isClear, profile: profileOf(file) }
}

function profileOf(file: Buffer) {
  const at = file.indexOf('colrprof')
  const end = at < 0 ? 0 : at - 4 + file.readUInt32BE(at - 4)
  return new Uint8Array(file.subarray(at + 8, end)) // else all of the file would be handed on
}
