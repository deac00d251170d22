/*
 * Builds four small ONNX graphs and the data files beside them, so that speech can be made without
 * a real voice model. The count of letters gives the duration, the speaker's style carries the
 * pitch, and the estimator multiplies that by sample numbers. The vocoder turns the products into
 * a sine wave.
 */
import { mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { apply, FLOAT, floats, INT64, input, model } from '../../scripts/onnx.mjs'

const SPEAKERS = 10
const SAMPLE_RATE = 8000
const LETTERS_PER_SEC = 20
/** The library computes so many samples at once. */
const CHUNK = 32

/**
 * The files of the smallest model that loads as the public one for voices. Each speaker only sings a tone,
 * as long as the text; `pitches` says how high, in hertz.
 */
export function standInVoice(pitches: number[]): Record<string, Buffer> {
  const text_ids = input(INT64, ['batch', 'length'])
  const text_mask = input(FLOAT, ['batch', 1, 'length'])
  const style_dp = input(FLOAT, ['batch', 1, 1])
  const style_ttl = input(FLOAT, ['batch', 1, 1])
  // The mask holds a one per letter, so its sum is the length of the text: 40 letters at 20 a
  // second last 2 seconds.
  const letters = apply('Reshape', [apply('ReduceSum', [text_mask, [1, 2]]), [-1]])
  const duration = apply('Mul', [letters, 1 / LETTERS_PER_SEC])
  const text_emb = apply('Mul', [text_mask, style_ttl])

  const noisy_latent = input(FLOAT, ['batch', CHUNK, 'time'])
  const embedded = input(FLOAT, ['batch', 1, 'length'])
  const latent_mask = input(FLOAT, ['batch', 1, 'time'])
  const current_step = input(FLOAT, ['batch'])
  const total_step = input(FLOAT, ['batch'])
  // Over a mask of ones the running sum is 1, 2, 3, which makes chunks begin at 32, 64, 96. With 0
  // to 31 added, the samples are numbered without a gap, and the tone doesn't jump between chunks.
  const chunks = apply('Mul', [apply('CumSum', [latent_mask, [2]]), CHUNK])
  const within = floats([1, CHUNK, 1], [...Array(CHUNK).keys()])
  const angles = apply('Mul', [apply('Add', [chunks, within]), style_ttl])

  const latent = input(FLOAT, ['batch', CHUNK, 'time'])
  // Time has to come before the 32 samples of a chunk when flattening, or samples of different
  // chunks would be interleaved.
  const inTime = apply('Reshape', [apply('Transpose', [latent], { perm: [0, 2, 1] }), [1, -1]])
  // At a pitch of 400 hertz, one wave takes 8000 / 400 = 20 samples.
  const wave = apply('Sin', [apply('Mul', [inTime, (2 * Math.PI) / SAMPLE_RATE])])

  const settings = {
    ae: { sample_rate: SAMPLE_RATE, base_chunk_size: CHUNK },
    ttl: { chunk_compress_factor: 1, latent_dim: CHUNK },
  }
  // Two shapes of 10 × 1 × 1, one for each style, so `pitches` has to hold ten numbers.
  const sizes = BigInt64Array.from([SPEAKERS, 1, 1, SPEAKERS, 1, 1].map(BigInt))
  const styles = Float32Array.from([...pitches, ...pitches])
  const characters = Int32Array.from({ length: 65_536 }, (_, code) => code)
  return {
    'duration_predictor.int8.onnx': model(
      { text_ids, style_dp, text_mask },
      { duration: [duration, ['batch']] },
    ),
    'text_encoder.int8.onnx': model(
      { text_ids, style_ttl, text_mask },
      { text_emb: [text_emb, ['batch', 1, 'length']] },
    ),
    'vector_estimator.int8.onnx': model(
      {
        noisy_latent,
        text_emb: embedded,
        style_ttl,
        latent_mask,
        text_mask,
        current_step,
        total_step,
      },
      { denoised_latent: [angles, ['batch', CHUNK, 'time']] },
    ),
    'vocoder.int8.onnx': model(
      { latent },
      { wav_tts: [apply('Mul', [wave, 0.5]), ['batch', 'samples']] },
    ),
    'tts.json': Buffer.from(JSON.stringify(settings)),
    'unicode_indexer.bin': Buffer.from(characters.buffer),
    'voice.bin': Buffer.concat([Buffer.from(sizes.buffer), Buffer.from(styles.buffer)]),
  }
}

export function writeFiles(folder: string, files: Record<string, Buffer>) {
  mkdirSync(folder, { recursive: true })
  for (const [name, content] of Object.entries(files)) writeFileSync(join(folder, name), content)
}
