// `node scripts/makeFilms.mjs`: makes the films in resources/ that stand in for a channel's own videos.
import { execFileSync } from 'node:child_process'
import { mkdirSync } from 'node:fs'
import { join } from 'node:path'

const root = join(import.meta.dirname, '..')
const folder = join(root, 'resources/films')
const SHOT_SECS = 2

/** Of each film, how high it sounds, in hertz, and which frames of the fan are its shots. */
const FILMS = /** @type {const} */ ([
  [262, ['plain', 'split', 'close']],
  [330, ['split', 'titled', 'plain']],
  [392, ['close', 'plain', 'titled']],
])

mkdirSync(folder, { recursive: true })
for (const [index, [hertz, shots]] of FILMS.entries()) {
  const film = join(folder, `${index + 1}.mp4`)
  const pictures = shots.flatMap((shot) => [
    ...['-loop', '1', '-framerate', '25', '-t', String(SHOT_SECS)],
    ...['-i', join(root, `assets/fan/${shot}.svg`)],
  ])
  const upright = `scale=540:-2,crop=540:960:0:40*t,format=yuv420p,setsar=1`
  const filters = [
    ...shots.map((_, shot) => `[${shot}]${upright}[v${shot}]`),
    `${shots.map((_, shot) => `[v${shot}]`).join('')}concat=n=${shots.length}[v]`,
  ]
  ffmpeg([
    ...pictures,
    ...['-f', 'lavfi', '-i', `sine=${hertz}:d=${shots.length * SHOT_SECS},volume=0.3,tremolo=2`],
    ...['-filter_complex', filters.join(';'), '-map', '[v]', '-map', String(shots.length)],
    ...['-c:v', 'libx264', '-preset', 'veryslow', '-crf', '32', '-c:a', 'aac', '-b:a', '48k'],
    ...['-movflags', '+faststart', film],
  ])
  ffmpeg(['-i', film, '-frames:v', '1', '-q:v', '6', film.replace('mp4', 'jpg')])
}

function ffmpeg(/** @type {string[]} */ args) {
  execFileSync('ffmpeg', ['-v', 'error', '-y', ...args], { stdio: 'inherit' })
}
