/*
 * Checks that the editor's preview looks like the exported video. Clips are laid out in a grid of
 * four by four, each on a track of its own, so that one frame shows many effects at once. Both
 * pictures are cut into the same sixteen tiles and compared by their average difference, and what
 * comes back is a list of the clips that differ. The same grid serves for imported photos, while a
 * dissolve between two films is compared as a whole picture.
 */
import { mkdir, readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import {
  DEFAULT_CLIP_TRANSFORM,
  type EditorClip,
  type EditorScene,
  type TextSpec,
} from '../common/editor'
import { DEFAULT_CHROMA_KEY } from '../common/editor/chroma'
import { EFFECT_KINDS } from '../common/editor/looks'
import { sampleClip } from '../ui/areas/editor/gallery/sampleDocument'
import { invoke, startApplication } from './support/application'
import { ffmpeg, x264 } from './support/clips'
import { dropFiles } from './support/dropFiles'
import { comparePreview, exportVideo, framePixels } from './support/editorVideo'
import { COLOURS, makePhotos } from './support/photos'
import { signIn } from './support/signIn'

let app: Awaited<ReturnType<typeof startApplication>>
beforeAll(async () => {
  app = await startApplication()
  await signIn(app)
})
afterAll(() => app.stop())

const text: TextSpec = {
  content: 'Váy mới',
  fontFamily: '"Be Vietnam Pro"',
  fontSize: 250,
  fontWeight: 900,
  color: '#ffffff',
  align: 'center',
  background: '#ff5470',
  stroke: '#000000',
}
const area = { widthPx: 800, heightPx: 900, strokeWidth: 60, cornerRadius: 200 }
/**
 * One word a second: the first is spoken during the second in which the families are shown, the
 * other after it.
 */
const words = ['Váy', 'mới'].map((word, at) => ({ text: word, startSec: at, endSec: at + 1 }))

type Kinds = Record<string, Partial<EditorClip>>

/** One of each family. */
const FAMILIES: Kinds = {
  colours: { color: { brightness: 1.1, contrast: 1.3, saturation: 0.6, warmth: 0.7 } },
  blur: { fx: { kind: 'blur', intensity: 1 } },
  sepia: { fx: { kind: 'sepia', intensity: 0.8 } },
  hue: { fx: { kind: 'hue', intensity: 0.3 } },
  vignette: { fx: { kind: 'vignette', intensity: 1 } },
  grain: { fx: { kind: 'grain', intensity: 1 } },
  crop: { crop: { x: 0.2, y: 0.1, width: 0.4, height: 0.6 } },
  'removed background': { assetId: 'green', chroma: DEFAULT_CHROMA_KEY },
  zoom: { motion: { kind: 'kenBurns', intensity: 1 } },
  shake: { motion: { kind: 'shake', intensity: 1 } },
  entrance: { transition: { kind: 'punch', durationSec: 1 } },
  exit: { exit: { kind: 'fade', durationSec: 0.9 } },
  karaoke: { assetId: '', text, karaoke: { words, color: '#ffe14d' } },
  'turned text': { assetId: '', text, transition: { kind: 'pop', durationSec: 0.8 } },
  ellipse: { assetId: '', shape: { ...area, kind: 'ellipse', fill: '#ffe14d', stroke: '#0000ff' } },
  arrow: { assetId: '', shape: { ...area, kind: 'arrow', fill: null, stroke: '#22d3ee' } },
}

/** The film as it is, and with each effect. */
const EFFECTS: Kinds = { plain: {} }
// With the plain film in front, which the others are measured against. The grid has sixteen
// places, so more than fifteen kinds wouldn't fit.
for (const kind of EFFECT_KINDS) EFFECTS[`half ${kind}`] = { fx: { kind, intensity: 0.5 } }

/** Shows them all at once, in rows of four. */
const inRows = (kinds: Kinds, startSec: number, durationSec: number) =>
  Object.entries(kinds).map(([id, own], at): EditorClip => {
    // Offsets from the middle of a picture of 1080 by 1920, in cells of 270 by 480. The first clip
    // gets -405 and -720, the sixth (at = 5) gets -135 and -240, the last 405 and 720.
    const place = { x: ((at % 4) - 1.5) * 270, y: (Math.floor(at / 4) - 1.5) * 480 }
    const rotation = id === 'turned text' || id === 'arrow' ? 40 : 0
    // The id also names the track, which keeps clips of the same time from sharing one. The clip's
    // own values come last and so replace the defaults, such as the film's assetId for a text.
    return {
      id,
      trackId: id,
      assetId: 'film',
      startSec,
      durationSec,
      inSec: 0,
      outSec: durationSec,
      transform: { ...DEFAULT_CLIP_TRANSFORM, ...place, scale: 0.2, rotation },
      volume: 1,
      speed: 1,
      fadeInSec: 0,
      fadeOutSec: 0,
      ...own,
    }
  })

const families = inRows(FAMILIES, 0, 1)
/**
 * Follows the families: they fill frames 0 to 29, and these clips frames 30 to 35.
 */
const effects = inRows(EFFECTS, 1, 0.2)
const clips = [...families, ...effects]

/** Opens a project in the editor whose video has these clips, and answers its folder. */
async function openEditor(name: string, clips: EditorClip[], assets: EditorScene['assets']) {
  const { page, folder } = app
  const { id, dir = '' } = await invoke(page, 'create_project', { name, parentPath: folder })
  // Makes a track for each clip under the clip's id. A clip that names another clip's track leaves
  // its own one empty.
  const tracks = clips.map(({ id }): EditorScene['tracks'][number] => ({
    id,
    kind: 'visual',
    name: id,
    hidden: false,
    locked: false,
    muted: false,
  }))
  const scene: EditorScene = { version: 1, projectName: name, tracks, clips, assets }
  await mkdir(join(dir, 'editor'), { recursive: true })
  await writeFile(join(dir, 'editor', 'scene.json'), JSON.stringify(scene))
  await page.setViewport({ width: 1920, height: 1080 })
  await page.goto(new URL(`/projects/${id}/video-editor`, page.url()).href)
  return dir
}

function makeFilms() {
  // Blurred, so that small shifts at sharp edges weigh little in the comparison.
  const film = 'testsrc2=s=216x384:r=30:d=1,gblur=sigma=3'
  const boxes = 'drawbox=40:60:130:120:white:fill,drawbox=40:200:130:120:black:fill'
  // A green ground with a white and a black box, which should remain when the background is
  // removed. Nothing in it moves.
  const green = `color=0x30b040:s=216x384:r=30:d=1,${boxes}`
  return Promise.all(
    Object.entries({ film, green }).map(async ([name, source]) => {
      const filePath = join(app.folder, `${name}.mp4`)
      // Converts the colours to BT.709 and says so in the file. Without the label, a player has to
      // guess the matrix, and two players could show different colours.
      const marks = ['-vf', 'scale=out_color_matrix=bt709', '-colorspace', 'bt709']
      await ffmpeg('-f', 'lavfi', '-i', source, ...marks, ...x264, '-crf', '5', filePath)
      const size = { durationSec: 1, width: 216, height: 384 }
      return { id: name, name, kind: 'video' as const, filePath, ...size }
    }),
  )
}

/**
 * What is compared of a clip and its margins. Each pixel stands for about four by four of the video, so that noise and
 * edges don't count.
 */
const TILE = { width: 68, height: 120 }
const PICTURE = { width: 4 * TILE.width, height: 4 * TILE.height }

/** The pixels of each clip. */
function tilesOf(picture: ArrayLike<number>) {
  // The picture is a flat list with three values per pixel, and the tiles are numbered row by row.
  // Value 204 belongs to pixel 68 of the top row, which is the first of tile 1; the row at y = 120
  // begins with tile 4. Preview and export are cut in the same order, so their values can be
  // compared one by one.
  const tiles = Array.from({ length: 16 }, (): number[] => [])
  for (let at = 0; at < picture.length; at++) {
    const [x, y] = [Math.floor(at / 3) % PICTURE.width, Math.floor(at / 3 / PICTURE.width)]
    const tile = Math.floor(x / TILE.width) + 4 * Math.floor(y / TILE.height)
    tiles[tile]?.push(picture[at] ?? 0)
  }
  return tiles
}

/** Compares the clips that the preview shows with those in a frame of an exported video. */
const compareTiles = (
  file: string,
  frame: number,
  missesIn: (preview: number[][], exported: number[][]) => unknown[],
) =>
  comparePreview(app.page, file, frame, PICTURE, (seen, exported) =>
    missesIn(tilesOf(seen), tilesOf(exported)),
  )

/** By how much the values of both differ on average. */
const difference = (one: number[] = [], other: number[] = []) =>
  one.reduce((sum, value, at) => sum + Math.abs(value - (other[at] ?? 0)), 0) / one.length

/** What sets each clip apart from the first. */
const contrastsIn = (tiles: number[][]) =>
  tiles.map((tile) => tile.map((value, at) => value - (tiles[0]?.[at] ?? 0)))

/** Of 255. */
const TOLERANCE = 10

/**
 * The clips that are seen otherwise than exported. Some effects change so little that nobody would miss them, so what
 * sets a clip apart from the first is compared too: where one picture has nothing of it, they differ by all there is.
 */
function missesIn(shown: EditorClip[], preview: number[][], exported: number[][]) {
  const [seen, made] = [contrastsIn(preview), contrastsIn(exported)]
  return shown.flatMap(({ id }, tile) => {
    // A tile without values gives NaN, which fails the comparison below, so it is listed as a miss
    // and doesn't slip through.
    const apart = difference(preview[tile], exported[tile])
    const contrast = difference(seen[tile]) + difference(made[tile])
    // Runs from 0, when both changed alike, to 1, when just one did. An effect that adds 8 to the
    // preview and nothing to the export stays under the tolerance, yet gives 8 / 8 = 1 and is
    // listed. The first tile has no contrast to itself and would divide zero by zero. Any other
    // tile that equals the first in both pictures gives NaN and is listed too.
    const unlike = tile === 0 ? 0 : difference(seen[tile], made[tile]) / contrast
    return apart < TOLERANCE && unlike < 0.5 ? [] : [{ id, apart, unlike }]
  })
}

/** Brings the playhead there. */
async function showFrame(frame: number) {
  const lanes = await app.page.waitForSelector('[data-slot=timeline-lanes]')
  const { x = 0, y = 0 } = (await lanes?.boundingBox()) ?? {}
  // Clicks just above the lanes, where a second is 48 pixels wide: frame 15 lies 24 pixels from
  // their left edge. This holds for the zoom with which the editor opens.
  await app.page.mouse.click(x + (48 * frame) / 30, y - 8)
}

test('all that can be done to a picture is seen as it is exported', async () => {
  await openEditor('Looks', clips, await makeFilms())
  const file = await exportVideo(app, 'looks.mp4')

  // Three moments of the families, because some of them change with time, and frame 33 from the
  // middle of the effects.
  for (const frame of [10, 15, 20, 33]) {
    const shown = frame < 30 ? families : effects
    await showFrame(frame)
    await compareTiles(file, frame, (preview, exported) => missesIn(shown, preview, exported))
  }
})

test('a film dissolves into the next one, and stays zoomed as far as it was', async () => {
  const trackId = 'film'
  // The cut is at frame 30, and the fade of 0.5 s takes the 15 frames from there to 45.
  const clips = [
    sampleClip('film', 0, 1, { trackId, motion: { kind: 'zoomIn', intensity: 1 } }),
    sampleClip('next', 1, 1, {
      trackId,
      assetId: 'green',
      transition: { kind: 'fade', durationSec: 0.5 },
    }),
  ]
  await openEditor('Dissolve', clips, await makeFilms())
  const file = await exportVideo(app, 'dissolve.mp4')
  const picture = async (frame: number) => [...(await framePixels(file, frame, PICTURE))]
  // Frame 29 is the last of the zoomed film, 36 lies within the fade, and 50 is past it. The
  // second film stands still, so frame 50 shows what it was like at 36 as well.
  const [last, dissolving, next] = [await picture(29), await picture(36), await picture(50)]
  // Frame 36 is 6 of 15 frames into the fade, so 0.4 of the next film is mixed with 0.6 of the
  // last. The sum matches if the first film keeps the zoom of its last frame; if it jumped back,
  // the difference would grow.
  const mixed = last.map((value, at) => 0.6 * value + 0.4 * (next[at] ?? 0))
  expect(difference(dissolving, mixed)).toBeLessThan(3)

  await showFrame(36)
  await comparePreview(app.page, file, 36, PICTURE, (seen, exported) => {
    const apart = difference([...seen], [...exported])
    return apart < 3 ? [] : [{ id: 'dissolve', apart }]
  })
})

/** The colours in the quarters of a photo, as the user would name them. */
const coloursIn = (tile: number[]) =>
  [-1, 1].flatMap((down) =>
    [-1, 1].map((across) => {
      // A point well inside each quarter, away from the edges: x is 21 or 47, y is 44 or 76. The
      // outer loop goes down and the inner one across, so the order is top left, top right, bottom
      // left, bottom right.
      const [x, y] = [TILE.width / 2 + 13 * across, TILE.height / 2 + 16 * down]
      // Three values per pixel: the point at 21, 44 begins at 3 * (44 * 68 + 21) = 9039.
      const pixel = tile.slice(3 * (y * TILE.width + x)).slice(0, 3)
      const apart = (colour: number) =>
        difference(pixel, [colour >> 16, (colour >> 8) & 255, colour & 255])
      // Compression shifts the colours a little, so the nearest one by name is taken and no exact
      // match is asked for.
      const [nearest] = Object.entries(COLOURS).sort(
        ([, one], [, other]) => apart(one) - apart(other),
      )
      return nearest?.[0]
    }),
  )

test('photos of all kinds are seen as they are exported', async () => {
  const { page, folder } = app
  const photos = await makePhotos(folder)
  const dir = await openEditor('Photos', [], [])
  await page.waitForSelector('text/Import media')
  await dropFiles(page, photos)
  const imported = async (): Promise<EditorScene['assets']> => {
    const text = await readFile(join(dir, 'editor', 'scene.json'), 'utf8')
    // Counts the photos whose file lies in the project's folder. The poll goes on until that is so
    // for all that were dropped, and the scene is read again after it.
    return JSON.parse(text).assets.filter(({ filePath = '' }) => filePath.startsWith(dir))
  }
  await expect.poll(imported).toHaveLength(photos.length)

  const assets = await imported()
  // The clips are named after the files, which lets a miss tell the photo and lets the drawings be
  // found by name below.
  const kinds = Object.fromEntries(assets.map(({ id, name }) => [name, { assetId: id }]))
  const shown = inRows(kinds, 0, 0.2)
  // A second project, whose assets still point into the folder of the first one.
  await openEditor('Shown', shown, assets)
  const file = await exportVideo(app, 'photos.mp4')
  await compareTiles(file, 0, (preview, exported) =>
    shown.flatMap(({ id }, tile) => {
      const colours = coloursIn(exported[tile] ?? []).join()
      const apart = difference(preview[tile], exported[tile])
      // The quarters must show the colours in the order in which COLOURS lists them, so a photo
      // that is turned or mirrored is listed even if preview and export agree.
      return colours === Object.keys(COLOURS).join() && apart < 4 ? [] : [{ id, colours, apart }]
    }),
  )
  // A drawing is as sharp, however small it says that it is.
  const exported = tilesOf(await framePixels(file, 0, PICTURE))
  // A name that isn't found leads to an undefined tile and then to NaN, which fails the check
  // below.
  const [small, sizeless] = ['logo.svg', 'sizeless.svg'].map(
    (name) => exported[shown.findIndex(({ id }) => id === name)],
  )
  expect(difference(small, sizeless)).toBeLessThan(1)
})
