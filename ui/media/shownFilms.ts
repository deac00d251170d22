import { cachedFrame } from './frameCache'
import type { VideoFile } from './openVideo'
import { askPictureThread, tellPictureThread } from './pictureThread'

/** What the thread is told of a picture, in seconds. */
export interface WantedFrame {
  key: string
  time: number
  /** How far from there a picture may be that is had faster. */
  reach: number
}

/** One on whose timeline the user looks, with the pictures that are wanted of it. */
export interface ShownFilm {
  file: VideoFile
  wanted: WantedFrame[]
}

/** By those who show them. */
const shown = new Map<object, ShownFilm>()
let isToBeTold = false

/** The pictures are made until the returned function is called, or are there already. */
export function showFilm(film: ShownFilm): () => void {
  const strip = {}
  shown.set(strip, film)
  tellSoon()
  return () => {
    shown.delete(strip)
    tellSoon()
  }
}

/** At once for all that change together, as when the user scrolls: the thread begins anew each time. */
function tellSoon() {
  if (isToBeTold) return
  isToBeTold = true
  queueMicrotask(() => {
    isToBeTold = false
    const films = filmsToMake()
    if (films.every(({ wanted }) => wanted.length === 0)) tellPictureThread('frames', films)
    else askPictureThread('frames', films).catch(() => {}) // it has ended, and begins anew when asked again
  })
}

/** Each film and each picture once, however many show it. */
function filmsToMake(): ShownFilm[] {
  const films = new Map<string, { file: VideoFile; wanted: Map<string, WantedFrame> }>()
  for (const { file, wanted } of shown.values()) {
    const film = films.get(file.url) ?? { file, wanted: new Map() }
    films.set(file.url, film)
    for (const frame of wanted) {
      if (cachedFrame(frame.key) === undefined) film.wanted.set(frame.key, frame)
    }
  }
  return [...films.values()].map(({ file, wanted }) => ({ file, wanted: [...wanted.values()] }))
}
