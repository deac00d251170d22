/**
 * Draws a picture from a clip's number and returns it as a JPEG data URL. One canvas serves for
 * all, since the background covers whatever was drawn before, and `made` keeps each finished
 * picture so that it is drawn only once.
 */
const SIZE = { width: 144, height: 256 }

let canvas: HTMLCanvasElement | undefined
const made = new Map<number, string>()

/** The picture of a clip, as a thumbnail is: an own JPEG image for each. */
export function sampleThumbnail(clip: number): string {
  const known = made.get(clip)
  if (known) return known
  canvas ??= Object.assign(document.createElement('canvas'), SIZE)
  const context = canvas.getContext('2d') as CanvasRenderingContext2D
  const sky = context.createLinearGradient(0, 0, 0, SIZE.height)
  // The hue wraps around the color circle: clip 8 gives 376 % 360 = 16.
  sky.addColorStop(0, `hsl(${(clip * 47) % 360} 60% 70%)`)
  sky.addColorStop(1, `hsl(${(clip * 47 + 60) % 360} 50% 35%)`)
  context.fillStyle = sky
  context.fillRect(0, 0, SIZE.width, SIZE.height)
  context.fillStyle = `hsl(${(clip * 91) % 360} 45% 50%)`
  context.beginPath()
  context.arc(30 + ((clip * 29) % 90), 90 + ((clip * 53) % 90), 40, 0, 2 * Math.PI)
  context.fill()
  const picture = canvas.toDataURL('image/jpeg', 0.7)
  made.set(clip, picture)
  return picture
}
