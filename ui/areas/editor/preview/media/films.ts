import { EncodedPacketSink, type InputAudioTrack, type InputVideoTrack } from 'mediabunny'
import { invokeFsStat } from '../../../../client/ipcClient'
import { mediaUrl } from '../../../../kit/localFiles'
import { openVideo, pictureOf } from '../../../../media/openVideo'
import { needViewingCopy, viewingCopies } from '../../../../media/viewingCopies'

/** A file of pictures, sound or both that is open for reading. */
export interface Film {
  /** Where it begins on its own clock. */
  start: number
  /** Null where it has none that the browser can decode, as is `sound`. */
  picture: InputVideoTrack | null
  sound: InputAudioTrack | null
  /** What lies below it may shine through. */
  isClear: boolean
  /** Is told why pictures could not be read. A decoder that has promised to read the film may still fail halfway. */
  tellFailure(error: unknown): void
  close(): void
}

async function openFilm(path: string): Promise<Omit<Film, 'tellFailure'> & { isWhole: boolean }> {
  const { size } = await invokeFsStat(path)
  const file = openVideo({ url: new URL(mediaUrl(path), location.href).href, size })
  const close = () => file.dispose()
  try {
    const [picture, [sound]] = await Promise.all([pictureOf(file), file.getAudioTracks()])
    const [isSeen, isHeard] = await Promise.all([picture?.canDecode(), sound?.canDecode()])
    return {
      start: Math.max(0, await file.getFirstTimestamp()),
      picture: (isSeen && picture) || null,
      sound: (isHeard && sound) || null,
      isClear: (isSeen && (await picture?.canBeTransparent())) ?? false,
      isWhole: isSeen !== false && isHeard !== false,
      close,
    }
  } catch {
    return { start: 0, picture: null, sound: null, isClear: false, isWhole: false, close }
  }
}

/**
 * Whether what is transparent can be decoded from each key picture on. It has key pictures of its own, and some
 * encoders put them elsewhere; all is solid until the next one then.
 */
async function isClearFromAnywhere(picture: InputVideoTrack) {
  const packets = new EncodedPacketSink(picture)
  let key = await packets.getFirstKeyPacket()
  for (; key; key = await packets.getNextKeyPacket(key)) {
    const { alpha } = key.sideData
    const type = alpha && (await picture.determinePacketType(key.clone({ data: alpha })))
    if (type === 'delta') return false
  }
  return true
}

/** A file that is gone, or was closed meanwhile, fails otherwise. */
const isOfDecoder = (error: unknown) =>
  error instanceof DOMException && ['EncodingError', 'NotSupportedError'].includes(error.name)

interface OpenFilm {
  film: Promise<Film>
  readers: number
  isSolid: boolean
}

export interface LentFilm {
  film: Promise<Film>
  giveBack(): void
}

/** The files that the preview reads. All who read the same one share it. */
export interface Films {
  lend(path: string): LentFilm
  /** Whether nothing shines through the pictures of a film that was opened. */
  isSolid(path: string): boolean
  /** Has them opened anew, for another file may come to their places. */
  forget(paths: string[]): void
  close(): void
}

/** Long films have long indexes, so few stay open that nobody reads. */
const MOST_AT_REST = 8

/**
 * Where the browser can't decode a film, a small copy takes its place as soon as it is made; `onCopy` tells
 * that it is there.
 */
export function keepFilms(onCopy: () => void): Films {
  /** By their paths, the ones not used for the longest time first. */
  const films = new Map<string, OpenFilm>()
  /** Those that need a copy, and how to return it. */
  const copied = new Map<string, () => void>()
  let isClosed = false

  function needCopy(path: string) {
    if (!copied.has(path) && !isClosed) copied.set(path, needViewingCopy(path))
  }
  async function open(path: string) {
    const film = await openFilm(fileOf(path))
    if (!film.isWhole) needCopy(path)
    if (film.picture && film.isClear) {
      isClearFromAnywhere(film.picture).then(
        (isUsable) => isUsable || needCopy(path),
        () => {}, // it was closed meanwhile
      )
    }
    const tellFailure = (error: unknown) => {
      if (isOfDecoder(error)) needCopy(path)
    }
    return { ...film, tellFailure }
  }
  const close = ({ film }: OpenFilm) =>
    film.then(
      (opened) => opened.close(),
      () => {}, // it is gone
    )

  function closeOldest() {
    const atRest = [...films].filter(([, { readers }]) => readers === 0)
    for (const [path, film] of atRest.slice(0, -MOST_AT_REST)) {
      films.delete(path)
      close(film)
    }
  }

  function forget(paths: string[]) {
    for (const path of paths) {
      const film = films.get(path)
      films.delete(path)
      if (film?.readers === 0) close(film)
    }
  }

  let copies = viewingCopies.get()
  const subscription = viewingCopies.subscribe((latest) => {
    const arrived = [...copied.keys()].filter(
      (path) => latest.get(path)?.file !== copies.get(path)?.file,
    )
    copies = latest
    forget(arrived)
    if (arrived.length > 0) onCopy()
  })

  return {
    lend(path) {
      const own = films.get(path) ?? { film: open(path), readers: 0, isSolid: false }
      films.delete(path)
      films.set(path, own)
      own.readers++
      own.film.then(
        ({ picture, isClear }) => {
          own.isSolid = picture !== null && !isClear
        },
        () => {
          if (films.get(path) === own) films.delete(path) // it may be there the next time
        },
      )
      let isOver = false
      return {
        film: own.film,
        giveBack() {
          if (isOver) return
          isOver = true
          own.readers--
          if (films.get(path) === own) closeOldest()
          else if (own.readers === 0) close(own)
        },
      }
    },
    isSolid: (path) => films.get(path)?.isSolid ?? false,
    forget,
    close() {
      isClosed = true
      subscription.unsubscribe()
      for (const film of films.values()) close(film)
      films.clear()
      for (const giveBack of copied.values()) giveBack()
    },
  }
}

const fileOf = (path: string) => viewingCopies.get().get(path)?.file ?? path
