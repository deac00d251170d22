/*
 * Checks the torn box by rendering it twice, once with the effect's own graph and once with a
 * plain one that computes each pixel anew, and comparing the brightness of all pixels. `film` runs
 * either graph over the same grey video with the same three pictures. A small frame of 108 by 192
 * keeps the slow plain graph bearable.
 */
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { ffmpeg } from '../../../tests/support/clips'
import { resolveBoxRect, tiktokTornEffect } from './tiktokTorn'

let dir: string
const file = (name: string) => join(dir, name)

/** Grey, so that it doesn't matter how colours are stored. */
const PICTURES = {
  'band.png': 'color=white@0.6:s=108x50,format=rgba,pad=108:192:0:142:black@0',
  'boxFull.png': 'testsrc2=s=108x192,hue=s=0,format=rgba',
  'slogan.png': 'color=white@0.9:s=80x30,format=rgba,pad=108:192:14:150:black@0',
}
beforeAll(async () => {
  dir = await mkdtemp(join(tmpdir(), 'torn-'))
  const draw = ([name, source]: string[]) =>
    ffmpeg('-f', 'lavfi', '-i', `${source}`, '-frames:v', '1', file(`${name}`))
  await Promise.all(Object.entries(PICTURES).map(draw))
})
afterAll(() => rm(dir, { recursive: true }))

const VIDEO = { width: 108, height: 192, fps: 30 }
/**
 * The pictures are as large as the frame, so this area holds for each input.
 */
const WHOLE = { x: 0, y: 0, width: 108, height: 192 }

/** The brightness of all pixels over three seconds, with the pictures read in this way. */
const film = (graph: string, ...readAs: string[]) =>
  ffmpeg(
    ...['-f', 'lavfi', '-i', 'color=gray:s=108x192:r=30:d=3'],
    ...Object.keys(PICTURES).flatMap((name) => [...readAs, '-i', file(name)]),
    ...['-filter_complex', graph, '-map', '[v]', '-t', '3'],
    ...['-f', 'rawvideo', '-pix_fmt', 'gray', '-'],
  )

/**
 * Seconds, as text for the graph: the box is whole until `tear` and gone at `torn`, 0.7 later.
 * `staticFrames` counts the frames before `tear`, rounded up: 0.75 * 30 = 22.5 gives 23.
 */
interface Times {
  tear: string
  torn: string
  staticFrames: number
  bandFades?: string
  boxFade?: string
  sloganFade?: string
}

/** A fade begins and ends with a unit of time. */
const FINE = 'settb=1/90000'

/** The effect put plainly: all is drawn anew for each frame. That takes many times as long. */
function plainGraph({ tear, torn, staticFrames, ...fades }: Times) {
  // FFmpeg's `null` passes frames on unchanged, so a chain without a fade stays valid.
  const { bandFades = 'null', boxFade = 'null', sloganFade = 'null' } = fades
  const wobble =
    '0.01*(0.55*sin(Y/51*70+0.7)+0.30*sin(Y/51*70*2.13+1.7)+0.15*sin(Y/51*70*4.27+4.2))'
  // A share of the box's width that moves left. At `tear` it runs from 1.22 in the top row to 1 in
  // the bottom one, so nothing is gone yet. After 0.7 seconds it runs from 0 to -0.22: without the
  // extra 0.22 in the factor, a corner would remain at the top.
  const edge = `(1-(1+0.22)*clip((T-${tear})/0.7,0,1))+0.22*(1-Y/51)+${wobble}`
  const gone = `gte(X/100,${edge})`
  // Between this and the edge lies a strip of bare paper, 0.022 * 100 or about two pixels wide.
  const kept = `lt(X/100,${edge}-0.022)`
  const colour = (c: string, paper: number) =>
    `${c}='if(${gone},${c}(X,Y),if(${kept},${c}(X,Y),${paper}))'`
  const opacity = `a='if(${gone},0,if(${kept},alpha(X,Y),255))'`
  const geq = `geq=${colour('r', 250)}:${colour('g', 247)}:${colour('b', 240)}:${opacity}`
  // Puts the cut-out box back in its place in the frame. The cutting makes X and Y count from the
  // corner of the box.
  const pad = 'pad=108:192:4:119:color=black@0'
  return [
    '[0:v]scale=108:192:force_original_aspect_ratio=increase,crop=108:192,setsar=1[bg]',
    `[1:v]format=rgba,${FINE},${bandFades}[band]`,
    '[bg][band]overlay=0:0[v1]',
    `[2:v]format=rgba,crop=101:52:4:119,trim=end=${torn},split[bxs][bxw]`,
    `[bxs]select='eq(n,0)',${pad},loop=loop=${staticFrames - 1}:size=1:start=0,setpts=N/30/TB[boxstatic]`,
    `[bxw]select='gte(t,${tear})*lt(t,${torn})',${geq},${pad},setpts=PTS-STARTPTS[boxwipe]`,
    `[boxstatic][boxwipe]concat=n=2:v=1:a=0,${FINE},${boxFade}[boxw]`,
    `[v1][boxw]overlay=0:0:enable='lt(t,${torn})'[v2]`,
    `[3:v]${FINE},fade=t=in:st=${torn}:d=0.400:alpha=1,${sloganFade}[slf]`,
    `[v2][slf]overlay=0:0:enable='gte(t,${torn})'[v]`,
  ].join(';')
}

test.each([
  [
    'from the first frame to the end',
    { boxDurationSec: 1 },
    { tear: '1.000', torn: '1.700', staticFrames: 30 },
  ],
  [
    'later, and only for a while',
    { startSec: 0.25, boxDurationSec: 0.5, holdSec: 1 },
    {
      tear: '0.750',
      torn: '1.450',
      staticFrames: 23,
      bandFades: 'fade=t=in:st=0.25:d=0.3:alpha=1,fade=t=out:st=2.25:d=0.5:alpha=1',
      boxFade: 'fade=t=in:st=0.25:d=0.3:alpha=1',
      sloganFade: 'fade=t=out:st=2.25:d=0.5:alpha=1',
    },
  ],
])('the box is torn away for the slogan: %s', async (_, config, times) => {
  // Here each picture is read as a single frame, just as `render` passes them. The plain graph
  // needs a running stream, hence its `-loop`.
  const shown = await film(
    `[0:v]null[bg];${tiktokTornEffect.buildFilter(VIDEO, config, () => WHOLE)}`,
  )
  const wanted = await film(plainGraph(times), '-loop', '1', '-framerate', '30')
  // 90 frames of 20736 pixels, one byte each.
  expect(shown.length).toBe(90 * 108 * 192)
  expect(wanted.length).toBe(shown.length)
  // Counts for each frame the pixels that are off by more than 3. The box has 52 rows, so one in
  // each stays below the limit of 60.
  const differing = Array(90).fill(0)
  for (const [at, brightness] of shown.entries()) {
    if (Math.abs(brightness - (wanted[at] ?? 0)) > 3) differing[Math.floor(at / (108 * 192))]++
  }
  // The edge moves by whole pixels: one in each row of the box may differ.
  expect(Math.max(...differing)).toBeLessThan(60)
})

test('the box has its place in the frame', () => {
  // The margins are equal: 38 + 1004 + 38 = 1080. A tenth of these numbers, rounded, is the box of
  // the plain graph above.
  expect(resolveBoxRect(1080, 1920)).toEqual({ bx: 38, bw: 1004, by: 1185, bh: 511 })
})
