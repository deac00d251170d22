/**
 * Writes a WAV file with one channel. The sound comes in parts, between which everybody else has their
 * turn. `copyright` is the tag of that name.
 */
export async function wavFile(
  parts: Iterable<Float32Array>,
  sampleRate: number,
  copyright?: string,
) {
  const { AudioSample, AudioSampleSource, BufferTarget, Output, WavOutputFormat } = await import(
    'mediabunny'
  )
  const target = new BufferTarget()
  const output = new Output({ format: new WavOutputFormat(), target })
  const source = new AudioSampleSource({ codec: 'pcm-s16' })
  output.addAudioTrack(source)
  if (copyright) output.setMetadataTags({ raw: { ICOP: copyright } })
  await output.start()
  let written = 0
  for (const data of parts) {
    const form = { format: 'f32', numberOfChannels: 1, sampleRate } as const
    const sample = new AudioSample({ ...form, data, timestamp: written / sampleRate })
    written += data.length
    await source.add(sample)
    sample.close()
    await new Promise((resolve) => setTimeout(resolve))
  }
  await output.finalize()
  return new Uint8Array(target.buffer ?? [])
}

/** Enough to hear how high a voice is. */
const LOW_RATE = 8000

const LOWEST_HZ = 60
const HIGHEST_HZ = 450
const WINDOW_SECS = 0.04

/** How alike a vowel is to itself a moment later. */
const LEAST_LIKENESS = 0.7

/** How high somebody speaks in a WAV file, in hertz; null where nobody is heard. */
export async function pitchOf(recording: Blob) {
  const { samples, rate } = await listen(recording).catch(() => ({ samples: [], rate: LOW_RATE }))
  const length = Math.round(rate * WINDOW_SECS)
  const loudEnough = energyOf(samples) / samples.length / 4
  const pitches: number[] = []
  for (let start = 0; start + 2 * length <= samples.length; start += length) {
    const window = samples.slice(start, start + 2 * length)
    if (energyOf(window) / window.length < loudEnough) continue
    const period = periodOf(window, Math.floor(rate / HIGHEST_HZ), Math.ceil(rate / LOWEST_HZ))
    if (period) pitches.push(rate / period)
  }
  return pitches.sort((a, b) => a - b)[Math.floor(pitches.length / 2)] ?? null
}

const energyOf = (samples: number[]) => samples.reduce((sum, sample) => sum + sample ** 2, 0)

/** After how many samples a vowel repeats itself. */
function periodOf(window: number[], shortest: number, longest: number) {
  const length = window.length / 2
  const now = window.slice(0, length)
  const likeness = (period: number) => {
    const later = window.slice(period, period + length)
    const product = now.reduce((sum, sample, at) => sum + sample * (later[at] ?? 0), 0)
    return product / Math.sqrt(energyOf(now) * energyOf(later) || 1)
  }
  const likenesses = Array.from({ length: longest }, (_, period) =>
    period < shortest ? 0 : likeness(period),
  )
  const most = Math.max(...likenesses)
  if (most < LEAST_LIKENESS) return null
  // Two periods are as alike as one, so the first peak counts.
  return likenesses.findIndex(
    (value, at) => value > 0.9 * most && value >= (likenesses[at + 1] ?? 0),
  )
}

async function listen(recording: Blob) {
  const { AudioSampleSink, BlobSource, Input, WAVE } = await import('mediabunny')
  const input = new Input({ source: new BlobSource(recording), formats: [WAVE] })
  const track = await input.getPrimaryAudioTrack()
  if (!track) throw new Error('The recording has no sound.')
  const every = Math.max(1, Math.floor(track.sampleRate / LOW_RATE))
  const samples: number[] = []
  for await (const part of new AudioSampleSink(track).samples()) {
    const form = { format: 'f32-planar', planeIndex: 0 } as const
    const all = new Float32Array(part.allocationSize(form) / Float32Array.BYTES_PER_ELEMENT)
    part.copyTo(all, form)
    part.close()
    for (let at = 0; at + every <= all.length; at += every) {
      const sum = all.subarray(at, at + every).reduce((sum, sample) => sum + sample, 0)
      samples.push(sum / every)
    }
  }
  return { samples, rate: track.sampleRate / every }
}
