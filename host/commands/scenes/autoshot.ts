import { createRequire } from 'node:module'
import type { InferenceSession } from 'onnxruntime-node'
import { classifyOnnxLoadFailure } from '../../lib/onnxLoadFailure'
import { keepOpened } from '../../lib/programs/keepOpened'
import type { AutoShotJobs } from './AutoShotSession'
import {
  CONTEXT_FRAMES,
  FRAME_BYTES,
  FRAME_HEIGHT,
  FRAME_WIDTH,
  STRIDE,
  WINDOW_FRAMES,
} from './frames'

const PIXELS = FRAME_WIDTH * FRAME_HEIGHT
/** All red values of a window come first, then the green and the blue ones. */
const PLANE = WINDOW_FRAMES * PIXELS

/** Runs in the process for models. */
export const scoreFrames: AutoShotJobs['scoreFrames'] = async ({ modelPath, frames }) => {
  const session = await keep(modelPath, () => openModel(modelPath))
  const { Tensor } = await import('onnxruntime-node')
  const [input = ''] = session.inputNames
  const [output = ''] = session.outputNames
  const scores: number[] = []
  const window = new Float32Array(3 * PLANE)
  const lastStart = frames.length / FRAME_BYTES - WINDOW_FRAMES
  for (let start = 0; start <= lastStart; start += STRIDE) {
    fillWindow(window, frames.subarray(start * FRAME_BYTES))
    const shape = [1, 3, WINDOW_FRAMES, FRAME_HEIGHT, FRAME_WIDTH]
    const results = await session.run({ [input]: new Tensor('float32', window, shape) })
    const logits = results[output]?.data as Float32Array
    scores.push(...logits.subarray(CONTEXT_FRAMES, CONTEXT_FRAMES + STRIDE).map(sigmoid))
  }
  return scores
}

const sigmoid = (logit: number) => 1 / (1 + Math.exp(-logit))

function fillWindow(window: Float32Array, frames: Uint8Array) {
  for (let pixel = 0; pixel < PLANE; pixel++) {
    for (let colour = 0; colour < 3; colour++) {
      window[colour * PLANE + pixel] = frames[3 * pixel + colour] ?? 0
    }
  }
}

const keep = keepOpened<InferenceSession>()

/** What can compute on a graphics card. On Windows it takes a library that only some copies have. */
function graphicsProvider() {
  if (process.platform === 'darwin') return 'coreml'
  if (process.platform !== 'win32') return null
  const library = `onnxruntime-node/bin/napi-v6/win32/${process.arch}/DirectML.dll`
  try {
    createRequire(import.meta.url).resolve(library)
    return 'dml'
  } catch {
    return null // asking for it all the same would end the process
  }
}

async function openModel(modelPath: string) {
  const graphics = graphicsProvider()
  try {
    const { InferenceSession } = await import('onnxruntime-node')
    const open = (...executionProviders: string[]) =>
      InferenceSession.create(modelPath, {
        executionProviders,
        graphOptimizationLevel: 'extended',
        // Else all processors stay busy between the windows, while FFmpeg needs them.
        extra: { session: { intra_op: { allow_spinning: '0' } } },
      })
    if (!graphics) return await open('cpu')
    return await open(graphics, 'cpu').catch((error) => {
      console.warn('[autoshot] GPU EP init failed, falling back to CPU:', error)
      return open('cpu')
    })
  } catch (cause) {
    console.error('[autoshot]', cause) // only the message and the reason reach the host
    const message = `Failed to load AutoShot ONNX model from ${modelPath}`
    throw Object.assign(new Error(message, { cause }), { reason: classifyOnnxLoadFailure(cause) })
  }
}
