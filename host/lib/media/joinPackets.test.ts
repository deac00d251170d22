/*
 * Joins small clips made by FFmpeg in a temporary folder, which all tests share. Some clips must
 * be refused, a failed write must come through as an error, and the joints of an accepted join are
 * measured against the same clips encoded anew.
 */
import { existsSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import { MessageChannel } from 'node:worker_threads'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { ffmpeg, numberedPictures, x264 } from '../../../tests/support/clips'
import { joinPackets } from './joinPackets'

let dir: string
const file = (name: string) => join(dir, name)
beforeAll(() => {
  dir = mkdtempSync(join(tmpdir(), 'join-'))
})
afterAll(() => rmSync(dir, { recursive: true }))

/**
 * At 48000 Hz these are 40000 samples, or 39.0625 packets of 1024, so the joints fall between the
 * borders of packets.
 */
const SECS = 25 / 30

/** A clip with a tone of its own, which is loud at either end. */
const makeClip = (name: string, hertz: number, ...format: string[]) => {
  const tone = `aevalsrc='0.3*sin(2*PI*${hertz}*t+1)':s=48000:c=stereo:d=${SECS}`
  const sound = ['-f', 'lavfi', '-i', tone, '-c:a', 'aac', '-b:a', '192k']
  return ffmpeg(...numberedPictures(0), ...sound, ...x264, ...format, file(name))
}

async function joined(names: string[], output: string) {
  const { port1, port2 } = new MessageChannel()
  const clips = names.map((name) => ({ path: file(name), secs: SECS }))
  // `resolve` keeps an absolute output such as `/dev/full` as it is, where `join` would put it
  // into the folder.
  const job = { clips, sounds: clips, output: resolve(dir, output), progress: port2 }
  return joinPackets(job).finally(() => port1.close())
}

test.each([
  ['another header', ['-profile:v', 'main', '-bf', '1']],
  ['another rate', ['-r', '25']],
  ['another sound', ['-ar', '44100']],
])('clips are left to FFmpeg where one has %s', async (_, format) => {
  await Promise.all([makeClip('usual.mp4', 300), makeClip('other.mp4', 300, ...format)])
  expect(await joined(['usual.mp4', 'other.mp4'], 'never.mp4')).toBe(false)
  // Formats are compared before the output is opened, so a refusal leaves no file.
  expect(existsSync(file('never.mp4'))).toBe(false)
})

test.runIf(existsSync('/dev/full'))('a full disk is told', async () => {
  await makeClip('usual.mp4', 300)
  await expect(joined(['usual.mp4'], '/dev/full')).rejects.toThrow('no space left on device')
})

test('a join is heard no more than where FFmpeg encodes the sound anew', async () => {
  // The first clip comes again at the end, so that one opened file serves two pieces.
  const names = ['low.mp4', 'high.mp4', 'middle.mp4', 'low.mp4']
  await Promise.all([220, 500, 330].map((hertz, index) => makeClip(names[index] ?? '', hertz)))
  expect(await joined(names, 'joined.mp4')).toBe(true)
  writeFileSync(file('list.txt'), names.map((name) => `file '${name}'`).join('\n'))
  const list = ['-f', 'concat', '-i', file('list.txt')]
  await ffmpeg(...list, '-vn', '-c:a', 'aac', '-b:a', '192k', file('encoded.m4a'))

  /** The loudest of what the tones don't have, but a click has. */
  const loudestClick = async (name: string) => {
    // The tones lie at 500 Hz and below, and are nearly gone after two high passes at 3000.
    const clicks = ['-af', 'highpass=3000,highpass=3000', '-f', 'f32le', '-']
    // From 0.2 to 2.7 seconds, this takes in the joints at about 0.83, 1.67 and 2.5, but neither
    // end of the video.
    const samples = await ffmpeg('-ss', '0.2', '-t', `${3 * SECS}`, '-i', file(name), ...clicks)
    let loudest = 0
    for (let at = 0; at < samples.length; at += 4) {
      loudest = Math.max(loudest, Math.abs(samples.readFloatLE(at)))
    }
    return loudest
  }
  expect(await loudestClick('joined.mp4')).toBeLessThan(1.1 * (await loudestClick('encoded.m4a')))
})
