/*
 * Ties the editor's clock and document to what the canvas shows. The clock's play, pause and
 * seeking events switch between two ways to draw: a running timeline while `playing` is set, and
 * single stills otherwise. Changes of the document and newly loaded film data go through the same
 * `show`, so they reach whichever of the two is active. Both share one stage and one store of
 * films, which live until `stop`.
 */
import { DEFAULT_SAMPLE_RATE } from '../../../../common/media'
import { stopSound } from '../../../media/useLocalAudio'
import { videoEndSec } from '../document/shownClips'
import type { EditorWork } from '../work/editorWork'
import { makeStage } from './drawing/stage'
import { keepFilms } from './media/films'
import { playTimeline } from './playTimeline'
import { showStills } from './showStills'
import { forgetSamples } from './sound/samples'

export interface Preview {
  /** How wide it is seen, in pixels of the screen. */
  setWidth(width: number): void
  stop(): void
}

/** Shows the document at the playhead, and plays it. While nothing changes, it does nothing. */
export function startPreview(canvas: HTMLCanvasElement, work: EditorWork): Preview {
  const { document, clock } = work
  let context: AudioContext | undefined
  let playing: ReturnType<typeof playTimeline> | undefined

  // This callback uses `stills` and `show`, which are declared below, so it may run only once this
  // function has got past them.
  const films = keepFilms(() => {
    stills.forget()
    playing?.forget()
    show()
  })
  const stage = makeStage(canvas, films)
  const stills = showStills(work, canvas, stage, films)
  const show = () => (playing ? playing.change() : stills.show())

  function play() {
    stopSound()
    const end = videoEndSec(document.get())
    // At the end it plays from the start again: with an end of 10 s, a playhead at 9.9995 counts
    // as the end. The margin absorbs rounding of the time.
    if (clock.currentTime >= end - 0.001) clock.advance(0)
    if (end === 0) return clock.pause()
    // Made at the first play with something to show, then kept for later ones until `stop` closes
    // it.
    context ??= new AudioContext({ sampleRate: DEFAULT_SAMPLE_RATE })
    playing = playTimeline(work, context, stage, films)
  }
  function pause() {
    playing?.stop()
    playing = undefined
    stills.show()
  }
  const listeners = { play, pause, seeking: show }
  for (const [event, listen] of Object.entries(listeners)) clock.addEventListener(event, listen)
  let shown = document.get()
  const subscription = document.subscribe((latest) => {
    const { clips, tracks, assets } = shown
    shown = latest
    if (latest.assets !== assets) {
      // Compared by identity, so an asset that was replaced by an edited copy loses its film just
      // as a removed one does.
      const changed = assets.filter((asset) => !latest.assets.includes(asset))
      films.forget(changed.map(({ filePath }) => filePath ?? ''))
      stills.forget()
    }
    // Identity is enough only as long as edits put new arrays in place; a clip changed inside the
    // old array would not be drawn.
    const isSame = latest.clips === clips && latest.tracks === tracks && latest.assets === assets
    if (!isSame) show() // else the user has only selected something
  })
  show()

  return {
    setWidth(width) {
      stage.setWidth(width)
      if (!playing) stills.show()
    },
    stop() {
      for (const [event, listen] of Object.entries(listeners)) {
        clock.removeEventListener(event, listen)
      }
      subscription.unsubscribe()
      playing?.stop()
      // The listeners are gone by now, so this pause no longer draws a still on a stage that is
      // being taken down.
      clock.pause()
      films.close()
      forgetSamples()
      context?.close()
    },
  }
}
