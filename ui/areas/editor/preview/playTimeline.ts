import type { EditorClip } from '../../../../common/editor'
import { frameAt } from '../../../../common/editor/frames'
import { DEFAULT_FPS } from '../../../../common/media'
import { type EditorAsset, type EditorDocument, findAsset } from '../document/editorDocument'
import { shownClips, videoEndSec } from '../document/shownClips'
import type { EditorWork } from '../work/editorWork'
import type { Stage } from './drawing/stage'
import { frameOf } from './frameOf'
import type { PictureReader } from './media/clipPictures'
import { readClip } from './media/clipReader'
import type { Films } from './media/films'
import type { PictureSize } from './media/shrinkPicture'
import { playSound } from './sound/playSound'

/** So many frames before a clip is seen, its first pictures are made ready. */
const READY_AHEAD = 1.5 * DEFAULT_FPS

/** When the next picture is late by so much, the sound waits for it. */
const PATIENCE_MS = 250

interface OwnReader extends PictureReader {
  key: string
}

/** Plays a document from the playhead on, until it is stopped or ends. The picture follows the sound. */
export function playTimeline(work: EditorWork, context: AudioContext, stage: Stage, films: Films) {
  const { clock } = work
  const readers = new Map<string, OwnReader>()
  let isHeld = true
  let isThere = false
  let drawn: { all: EditorDocument; frame: number } | undefined
  let lastDrawn = 0
  let lastAsked = 0
  let nextFrame = 0

  const sound = playSound(context, films, work.document.get(), clock.currentTime, follow)

  const close = (id: string) => {
    readers.get(id)?.close()
    readers.delete(id)
  }
  const closeAll = () => {
    for (const id of readers.keys()) close(id)
  }

  /** Those of clips that have changed begin anew. */
  function readerOf(clip: EditorClip, asset: EditorAsset, frame: number) {
    const size = stage.sizeOf(clip, asset)
    const key = keyOf(clip, asset, size)
    const known = readers.get(clip.id)
    if (known?.key === key) return known
    close(clip.id)
    const reader = { key, ...readClip(films, clip, asset, frame, size) }
    readers.set(clip.id, reader)
    return reader
  }

  function draw(all: EditorDocument, frame: number) {
    // After a while out of sight, it is faster to begin anew than to read all that was not seen.
    if (frame > lastAsked + READY_AHEAD) closeAll()
    lastAsked = frame
    const layers = stage.layersIn(all, frame)
    const pictures = layers.map(
      ({ clip, asset }) => asset && readerOf(clip, asset, frame).take(frame),
    )
    const isThere = layers.every(({ asset }, index) => !asset || pictures[index] !== undefined)
    if (isThere) stage.draw(layers, frame, pictures)
    const needed = new Set([...layers.map(({ clip }) => clip.id), ...makeReady(all, frame)])
    for (const id of readers.keys()) if (!needed.has(id)) close(id)
    return isThere
  }

  /** Opens the clips that come next, and answers their ids. */
  const makeReady = (all: EditorDocument, frame: number) =>
    shownClips(all).flatMap(({ clip, spans }) => {
      const next = spans.map(({ startSec }) => frameAt(startSec)).find((first) => first > frame)
      const asset = findAsset(all, clip.assetId)
      if (!asset || next === undefined || next > frame + READY_AHEAD) return []
      readerOf(clip, asset, next)
      return clip.id
    })

  /** Also while the window is hidden. */
  function follow() {
    const end = videoEndSec(work.document.get())
    clock.advance(Math.min(sound.sec(), end))
    if (sound.sec() >= end) clock.pause()
    else if (isHeld !== mustWait()) {
      isHeld = !isHeld
      if (isHeld) sound.hold()
      else sound.goOn()
    }
  }

  /** Sound and picture stay together; for a picture that is just late, the sound needs not stop. */
  function mustWait() {
    const isSeen = isThere || document.hidden
    const patience = isHeld ? 0 : PATIENCE_MS
    return !sound.isReady() || (!isSeen && performance.now() - lastDrawn > patience)
  }

  function run() {
    nextFrame = requestAnimationFrame(run)
    const all = work.document.get()
    const frame = frameOf(all, clock.currentTime)
    const isSame = isThere && drawn?.frame === frame && drawn.all === all // screens are faster
    if (!isSame) isThere = draw(all, frame)
    if (isThere) {
      drawn = { all, frame }
      lastDrawn = performance.now()
    }
    follow()
  }
  nextFrame = requestAnimationFrame(run)

  return {
    change: () => sound.change(work.document.get()),
    /** Some films look different now. */
    forget: closeAll,
    stop() {
      cancelAnimationFrame(nextFrame)
      sound.stop()
      closeAll()
    },
  }
}

/** Changes with all that a reader depends on. */
const keyOf = (clip: EditorClip, { filePath, fault }: EditorAsset, size: PictureSize) => {
  const { startSec, durationSec, inSec, speed, reverse, freeze } = clip
  const times = [startSec, durationSec, inSec, speed, reverse, freeze?.sourceSec]
  return JSON.stringify([filePath, fault, size.width, times])
}
