/** The part of the library that is used here; what it brings types for is built in another way. */
declare module 'libheif-js/libheif-wasm/libheif-bundle.js' {
  /** Of the library's own memory. */
  type Place = object

  interface Picture {
    /** Missing where the photo is damaged. */
    channels?: {
      /** In pixels, as is `height`. */
      width: number
      height: number
      /** The length of a row in bytes. */
      stride: number
      data: Uint8Array
    }[]
  }

  interface Heif {
    heif_colorspace: { heif_colorspace_RGB: object }
    heif_chroma: { heif_chroma_interleaved_RGB: object; heif_chroma_interleaved_RGBA: object }
    heif_context_alloc(): Place
    heif_context_read_from_memory(context: Place, file: Uint8Array): object
    /** Answers an error where there is no photo. */
    heif_js_context_get_primary_image_handle(context: Place): Place & { code?: object }
    heif_image_handle_has_alpha_channel(photo: Place): number
    heif_js_decode_image2(photo: Place, colours: object, order: object): Picture
  }

  export default function load(): Heif
}
