import { createRequire } from 'node:module'
import type { InferenceSession, Tensor } from 'onnxruntime-node'
import { classifyOnnxLoadFailure } from '../../lib/onnxLoadFailure'
import { keepOpened } from '../../lib/programs/keepOpened'
import type { AutoShotJobs, CutModel } from './AutoShotSession'
import {
  CONTEXT_FRAMES,
  FRAME_BYTES,
  FRAME_HEIGHT,
  FRAME_WIDTH,
  STRIDE,
  WINDOW_FRAMES,
} from './frames'

const PIXELS = FRAME_WIDTH * FRAME_HEIGHT
const PLANE = WINDOW_FRAMES * PIXELS

/** How a model is opened, what it wants to see of a window, and what it tells of its frames. */
interface Form {
  usesGraphics: boolean
  shape: number[]
  fillWindow(window: Float32Array, frames: Uint8Array): void
  /** From 0 to 1, for each frame of the window. */
  score(session: InferenceSession, window: Tensor): Promise<Float32Array>
}

/** The name that the published model gives to its first output. */
const SOFT_SCORES = '534'

const FORMS: Record<CutModel, Form> = {
  hardCuts: {
    usesGraphics: true,
    shape: [1, 3, WINDOW_FRAMES, FRAME_HEIGHT, FRAME_WIDTH],
    /** All red values of a window come first, then the green and the blue ones. */
    fillWindow(window, frames) {
      for (let pixel = 0; pixel < PLANE; pixel++) {
        for (let colour = 0; colour < 3; colour++) {
          window[colour * PLANE + pixel] = frames[3 * pixel + colour] ?? 0
        }
      }
    },
    async score(session, window) {
      const [input = ''] = session.inputNames
      const [output = ''] = session.outputNames
      const results = await session.run({ [input]: window })
      const logits = results[output]?.data as Float32Array
      return logits.map((logit) => 1 / (1 + Math.exp(-logit)))
    },
  },
  softCuts: {
    usesGraphics: false, // CoreML can end the process with it
    shape: [1, WINDOW_FRAMES, FRAME_HEIGHT, FRAME_WIDTH, 3],
    fillWindow: (window, frames) => window.set(frames),
    async score(session, window) {
      const { [SOFT_SCORES]: scores } = await session.run({ input: window }, [SOFT_SCORES])
      const data = scores?.data
      const isScore = (value: number) => value >= 0 && value <= 1
      if (data instanceof Float32Array && data.length === WINDOW_FRAMES && data.every(isScore)) {
        return data
      }
      throw new Error(`Its answer is no list of ${WINDOW_FRAMES} probabilities.`)
    },
  },
}

/** Runs in the process for models. */
export const scoreFrames: AutoShotJobs['scoreFrames'] = async ({ model, modelPath, frames }) => {
  const { usesGraphics, shape, fillWindow, score } = FORMS[model]
  const session = await keep(modelPath, () => openModel(modelPath, usesGraphics))
  const { Tensor } = await import('onnxruntime-node')
  const scores: number[] = []
  const window = new Float32Array(3 * PLANE)
  const lastStart = frames.length / FRAME_BYTES - WINDOW_FRAMES
  for (let start = 0; start <= lastStart; start += STRIDE) {
    fillWindow(window, frames.subarray(start * FRAME_BYTES, (start + WINDOW_FRAMES) * FRAME_BYTES))
    const ofWindow = await score(session, new Tensor('float32', window, shape))
    scores.push(...ofWindow.subarray(CONTEXT_FRAMES, CONTEXT_FRAMES + STRIDE))
  }
  return scores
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

async function openModel(modelPath: string, usesGraphics: boolean) {
  const graphics = usesGraphics ? graphicsProvider() : null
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
