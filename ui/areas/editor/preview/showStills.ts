import { loadTextFont } from '../../../timeline/text/textPictures'
import type { EditorWork } from '../work/editorWork'
import type { Stage } from './drawing/stage'
import { frameOf } from './frameOf'
import type { Films } from './media/films'
import { keepStills } from './media/stillPictures'

/**
 * Draws what is seen at the playhead while nothing plays. While the user drags it, each picture is drawn once
 * all of it is there, and then that of the latest place; so there is always one. The canvas is `aria-busy` until
 * it shows the latest.
 */
export function showStills(
  { document, clock }: EditorWork,
  canvas: HTMLCanvasElement,
  stage: Stage,
  films: Films,
) {
  const stills = keepStills(films)
  let isWanted = false
  let isDrawing = false

  async function drawLatest() {
    const all = document.get()
    const frame = frameOf(all, clock.currentTime)
    const layers = stage.layersIn(all, frame)
    const pictures = await Promise.all(
      layers.map(async ({ clip, asset }) => {
        if (clip.text) await loadTextFont(clip.text)
        return asset ? stills.of(clip, asset, frame, stage.sizeOf(clip, asset)) : null
      }),
    )
    if (clock.paused) stage.draw(layers, frame, pictures)
  }

  return {
    async show() {
      isWanted = true
      if (isDrawing) return
      isDrawing = true
      canvas.ariaBusy = 'true'
      try {
        while (isWanted) {
          isWanted = false
          await drawLatest()
        }
      } finally {
        isDrawing = false
        canvas.ariaBusy = null
      }
    },
    forget: stills.forget,
  }
}
