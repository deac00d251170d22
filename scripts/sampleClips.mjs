import { linkSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'

/** @typedef {(commands: string[][]) => Promise<void>} RunAll */

/** Each is made twice. The last two have the format already that clips are brought to. */
const KINDS = [
  { size: '1920x1080', fps: '25' },
  { size: '1920x1080', fps: '30000/1001', rotated: true },
  { size: '1280x720', fps: '60' },
  { size: '1080x1920', fps: '60' },
  { size: '1080x1920', fps: '25', silent: true },
  { size: '720x1280', fps: '30' },
  { size: '1080x1920', fps: '30' },
  { size: '1080x1920', fps: '30000/1001', silent: true },
]

/**
 * Clips of 3 to 6 seconds, as mixed as a user's own: moving patterns with some noise.
 * @param {string} folder
 * @param {RunAll} runAll
 */
export async function makeClips(folder, runAll) {
  const clips = KINDS.flatMap((kind) => [kind, kind]).map((kind, index) => {
    return { ...kind, secs: 3 + ((index * 7) % 16) / 5, path: join(folder, `${index}.mp4`) }
  })
  await runAll(clips.map(makeClip))
  for (const { rotated, path } of clips) if (rotated) turnRight(path)
  return clips.map(({ path }) => path)
}

/**
 * Clips of a minute each, as many as in full pools. Links of a few files do: what is encoded once is
 * known by its name.
 * @param {string} folder
 * @param {string[]} clips short ones, which are repeated
 * @param {RunAll} runAll
 */
export async function makeLongClips(folder, clips, runAll) {
  const minutes = clips.map((clip, index) => ({ clip, path: join(folder, `minute ${index}.mp4`) }))
  const repeated = ['ffmpeg', '-stream_loop', '-1', '-i']
  await runAll(minutes.map(({ clip, path }) => [...repeated, clip, '-t', '60', '-c', 'copy', path]))
  return Array.from({ length: 60 }, (_, index) => {
    const path = join(folder, `long ${index}.mp4`)
    linkSync(minutes[index % minutes.length]?.path ?? '', path)
    return path
  })
}

/** @param {string} folder @param {RunAll} runAll */
export async function makeFilm(folder, runAll) {
  const film = { path: join(folder, 'film.mp4'), secs: 20 }
  await runAll([makeClip({ size: '1080x1920', fps: '30', ...film }, 0)])
  return film
}

/**
 * @typedef {{ size: string, fps: string, silent?: boolean, secs: number, path: string }} Clip
 * @param {Clip} clip
 * @param {number} seed
 */
const makeClip = ({ size, fps, silent, secs, path }, seed) => [
  ...['ffmpeg', '-f', 'lavfi', '-i'],
  `testsrc2=s=${size}:r=${fps}:d=${secs},noise=alls=5:allf=t:all_seed=${seed}`,
  ...(silent ? [] : ['-f', 'lavfi', '-i', noise(seed, secs)]),
  ...['-c:v', 'libx264', '-preset', 'ultrafast', '-pix_fmt', 'yuv420p', path],
]

/** @param {string} folder @param {RunAll} runAll */
export async function makeVoices(folder, runAll) {
  const voices = [3, 4, 5].map((secs) => ({ secs, path: join(folder, `${secs}.wav`) }))
  const input = ['ffmpeg', '-f', 'lavfi', '-i']
  await runAll(voices.map(({ secs, path }) => [...input, noise(secs, secs), path]))
  return voices.map(({ path }) => path)
}

const noise = (/** @type {number} */ seed, /** @type {number} */ secs) =>
  `anoisesrc=c=pink:seed=${seed}:d=${secs}`

/** Has players turn the picture, as a phone does that was held sideways. */
export function turnRight(/** @type {string} */ path) {
  const clip = readFileSync(path)
  const matrix = clip.indexOf('tkhd') + 44
  for (const [index, value] of [0, 1, 0, -1, 0].entries()) {
    clip.writeInt32BE(value * 2 ** 16, matrix + 4 * index)
  }
  writeFileSync(path, clip)
}
