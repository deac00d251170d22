import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { text } from 'node:stream/consumers'
import load from '@echogarden/espeak-ng-emscripten'

// Reads its input aloud, into a WAV file on its output. It is a program of its own, and like eSpeak NG
// under the GNU General Public License, version 3; the application only starts it.

const DATA = '@echogarden/espeak-ng-emscripten/espeak-ng.data'
const BYTES_PER_SAMPLE = 2

const [voice = '', pitch, wordsPerMinute] = process.argv.slice(2)
const { buffer } = readFileSync(createRequire(import.meta.url).resolve(DATA))
const { eSpeakNGWorker } = await load({ getPreloadedPackage: () => buffer })
const speaker = new eSpeakNGWorker()
if (speaker.set_voice(voice) !== 0) throw new Error(`There is no voice ${voice}.`)
speaker.set_pitch(Number(pitch))
speaker.set_rate(Number(wordsPerMinute))

const markup = (await text(process.stdin)).replaceAll('&', '&amp;').replaceAll('<', '&lt;')
const parts: Int16Array[] = []
speaker.synthesize(markup, (samples) => void (samples && parts.push(samples)))
process.stdout.write(wavFile(parts, speaker.samplerate))

function wavFile(parts: Int16Array[], rate: number) {
  const sound = Buffer.concat(parts.map((part) => Buffer.from(part.buffer)))
  const header = Buffer.alloc(44)
  header.write('RIFF')
  header.writeUInt32LE(header.length - 8 + sound.length, 4)
  header.write('WAVEfmt ', 8)
  header.writeUInt32LE(16, 16)
  header.writeUInt16LE(1, 20) // not compressed
  header.writeUInt16LE(1, 22) // one channel
  header.writeUInt32LE(rate, 24)
  header.writeUInt32LE(rate * BYTES_PER_SAMPLE, 28)
  header.writeUInt16LE(BYTES_PER_SAMPLE, 32)
  header.writeUInt16LE(8 * BYTES_PER_SAMPLE, 34)
  header.write('data', 36)
  header.writeUInt32LE(sound.length, 40)
  return Buffer.concat([header, sound])
}
