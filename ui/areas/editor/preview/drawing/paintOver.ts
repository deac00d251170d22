import {
  GRAIN,
  type Look,
  type PaintedKind,
  paintingOf,
  VIGNETTE,
} from '../../../../../common/editor/looks'

/** Paints on a canvas that has `scale` pixels for one of the design. */
type Painter = (
  context: CanvasRenderingContext2D,
  intensity: number,
  scale: number,
  sec: number,
) => void

const PAINTERS: Record<PaintedKind, Painter> = { vignette: paintVignette, grain: paintGrain }

/** Paints a clip's effect over its picture, but not over what is transparent. */
export function paintOver(
  context: CanvasRenderingContext2D,
  clip: Look,
  scale: number,
  sec: number,
): void {
  const painting = paintingOf(clip)
  if (!painting) return
  context.save()
  context.globalCompositeOperation = 'source-atop'
  PAINTERS[painting.kind](context, painting.intensity, scale, sec)
  context.restore()
}

function paintVignette(context: CanvasRenderingContext2D, intensity: number) {
  const { width, height } = context.canvas
  const radius = Math.hypot(width, height) / 2
  const middle = [width / 2, height / 2] as const
  const shade = context.createRadialGradient(...middle, VIGNETTE.from * radius, ...middle, radius)
  shade.addColorStop(0, 'rgb(0 0 0 / 0)')
  shade.addColorStop(1, `rgb(0 0 0 / ${VIGNETTE.darkest * intensity})`)
  context.fillStyle = shade
  context.fillRect(0, 0, width, height)
}

const TILE = 128
let noise: ImageBitmap | undefined

function makeNoise() {
  const canvas = new OffscreenCanvas(TILE, TILE)
  const pixels = new ImageData(TILE, TILE)
  for (let at = 0; at < pixels.data.length; at += 4) {
    pixels.data.fill(256 * Math.random(), at, at + 3)
    pixels.data[at + 3] = 255
  }
  canvas.getContext('2d')?.putImageData(pixels, 0, 0)
  return canvas.transferToImageBitmap()
}

/**
 * Mixes in so much noise, which is another one in every frame. In a smaller picture each pixel stands for
 * several, whose noise is closer to grey.
 */
function paintGrain(
  context: CanvasRenderingContext2D,
  intensity: number,
  scale: number,
  sec: number,
) {
  const { width, height } = context.canvas
  const share = GRAIN * intensity
  const noisy = share * Math.min(1, scale)
  context.globalAlpha = 1 - (1 - share) / (1 - noisy)
  context.fillStyle = 'rgb(127.5 127.5 127.5)'
  context.fillRect(0, 0, width, height)

  noise ??= makeNoise()
  const pattern = context.createPattern(noise, 'repeat')
  const seed = Math.round(1000 * sec)
  pattern?.setTransform(new DOMMatrix().translate((7 * seed) % TILE, (13 * seed) % TILE))
  context.globalAlpha = noisy
  context.fillStyle = pattern ?? 'transparent'
  context.fillRect(0, 0, width, height)
}
