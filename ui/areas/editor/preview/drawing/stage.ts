import { DESIGN_CANVAS, type EditorClip } from '../../../../../common/editor'
import { DEFAULT_FPS } from '../../../../../common/media'
import { coversCanvas, drawnSize } from '../../document/clipPlace'
import { type EditorAsset, type EditorDocument, findAsset } from '../../document/editorDocument'
import { drawnIn } from '../../document/shownClips'
import type { Films } from '../media/films'
import { pictureSize } from '../media/photos'
import type { PictureSize } from '../media/shrinkPicture'
import { drawMediaClip, drawOverlayClip } from './drawClip'

/** What is seen in a frame: a text or a shape, or else the picture of a file. */
export interface Layer {
  clip: EditorClip
  asset: EditorAsset | undefined
}

export interface Stage {
  /** What has to be drawn for a frame, from the lowest to the highest. */
  layersIn(document: EditorDocument, frame: number): Layer[]
  /** How large the picture of a file has to be. */
  sizeOf(clip: EditorClip, asset: EditorAsset): PictureSize
  draw(layers: Layer[], frame: number, pictures: (ImageBitmap | null | undefined)[]): void
  /** Draws from now on as wide as this, in pixels of the screen. */
  setWidth(width: number): void
}

/** The canvas on which the preview is drawn, no larger than it is seen. */
export function makeStage(canvas: HTMLCanvasElement, films: Films): Stage {
  const context = canvas.getContext('2d', { alpha: false }) as CanvasRenderingContext2D
  let { width } = canvas

  return {
    layersIn(document, frame) {
      const layers = drawnIn(document, frame).map(({ clip }) => ({
        clip,
        asset: findAsset(document, clip.assetId),
      }))
      const lowest = layers.findLastIndex(
        ({ clip, asset }) =>
          asset?.filePath && films.isSolid(asset.filePath) && coversCanvas(clip, asset),
      )
      return layers.slice(Math.max(0, lowest))
    },
    sizeOf(clip, asset) {
      const share = (drawnSize(clip, asset).width / asset.width) * (width / DESIGN_CANVAS.width)
      return sizeFor(asset, share / (clip.crop?.width ?? 1))
    },
    draw(layers, frame, pictures) {
      if (canvas.width !== width) {
        canvas.width = width
        canvas.height = Math.round((width * DESIGN_CANVAS.height) / DESIGN_CANVAS.width)
      }
      const scale = width / DESIGN_CANVAS.width
      context.setTransform(scale, 0, 0, scale, 0, 0)
      context.fillStyle = '#000000'
      context.fillRect(0, 0, DESIGN_CANVAS.width, DESIGN_CANVAS.height)
      for (const [index, { clip, asset }] of layers.entries()) {
        const sec = frame / DEFAULT_FPS - clip.startSec
        const picture = pictures[index]
        if (clip.text || clip.shape) drawOverlayClip(context, clip, sec)
        else if (asset && picture) drawMediaClip(context, clip, asset, picture, sec)
      }
    },
    setWidth(latest) {
      width = Math.min(DESIGN_CANVAS.width, Math.max(1, Math.round(latest)))
    },
  }
}

/** In few steps, so that a film isn't read anew with each small change. */
const sizeFor = (asset: EditorAsset, share: number) =>
  pictureSize(asset, 2 ** (Math.ceil(2 * Math.log2(share)) / 2))
