import type { Context } from '../../../../timeline/text/drawText'

/** What is drawn of a clip: this part of a picture, in its pixels. */
export interface PicturePart {
  picture: CanvasImageSource
  x: number
  y: number
  width: number
  height: number
}

/** Makes a canvas that is used again and again. As an element, it knows the filters of the document. */
export function makeLayerCanvas(settings?: CanvasRenderingContext2DSettings) {
  let context: CanvasRenderingContext2D | undefined
  return (width: number, height: number): CanvasRenderingContext2D => {
    context ??= document
      .createElement('canvas')
      .getContext('2d', settings) as CanvasRenderingContext2D
    const { canvas } = context
    if (canvas.width === width && canvas.height === height) context.clearRect(0, 0, width, height)
    else Object.assign(canvas, { width, height })
    return context
  }
}

export const drawPart = (
  context: Context,
  { picture, x, y, width, height }: PicturePart,
  ...place: [x: number, y: number, width: number, height: number]
) => context.drawImage(picture, x, y, width, height, ...place)
