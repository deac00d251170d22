import type { MessagePort } from 'node:worker_threads'
import { Context, Effect, Layer } from 'effect'
import type { ChannelArgs } from '../../common/channels'
import type { ComboResult, MadeVideos } from '../../common/videos'
import { builtProgram } from '../lib/builtProgram'
import type { HeicJob, HeicPixels } from '../lib/media/decodeHeic'
import type { JoinJob } from '../lib/media/joinPackets'
import type { UnpackJob } from '../lib/unpack'
import type { CutOut } from '../overlay/cutOut'
import { recommendedConcurrency } from './HardwareAccel'

type PlanRequest = Omit<ChannelArgs<'generate_combo_specs'>[0], 'projectDir'> & { made: MadeVideos }

/** What the thread can do. The functions are in host/worker.ts; data is copied there and back. */
export interface Jobs {
  generateComboSpecs: (request: PlanRequest) => ComboResult
  cutOut: (png: Uint8Array) => CutOut
  joinPackets: (job: JoinJob) => Promise<boolean>
  decodeHeic: (job: HeicJob) => Promise<HeicPixels | null>
  unpack: (job: UnpackJob) => Promise<void>
}

const WORKER_FILE = builtProgram('worker')
const LONGEST_IDLE_MS = 60_000
/** One is left for short work while videos are joined. */
const MOST_THREADS = recommendedConcurrency() + 1

const makeWorkerThread = Effect.gen(function* () {
  let opened: ReturnType<typeof openPool> | undefined
  yield* Effect.addFinalizer(() => Effect.promise(async () => (await opened)?.pool.destroy()))

  async function openPool() {
    const { Piscina } = await import('piscina') // too slow to load while the host starts
    const pool = new Piscina({
      minThreads: 0,
      maxThreads: MOST_THREADS,
      idleTimeout: LONGEST_IDLE_MS,
    })
    /** Without it, work would wait for ever for a thread that cannot start. */
    const failure = new Promise<never>((_, reject) => {
      pool.on('error', (cause) => {
        opened = undefined
        reject(new Error(`The worker thread could not start: ${cause.message}`, { cause }))
        void pool.destroy()
      })
    })
    return { pool, failure }
  }

  return {
    /** The ports of the argument are handed over. Interrupting this ends the thread. */
    run: <Name extends keyof Jobs>(
      name: Name,
      argument: Parameters<Jobs[Name]>[0],
      transferList: MessagePort[] = [],
    ) =>
      Effect.promise(async (signal): Promise<Awaited<ReturnType<Jobs[Name]>>> => {
        opened ??= openPool()
        const { pool, failure } = await opened
        const options = { filename: WORKER_FILE, name, signal, transferList }
        return Promise.race([pool.run(argument, options), failure])
      }),
  }
})

/** Threads for what would hold up the host. They start when they are needed and end when idle. */
export class WorkerThread extends Context.Service<
  WorkerThread,
  Effect.Success<typeof makeWorkerThread>
>()('desktop/WorkerThread') {
  static layer = Layer.effect(WorkerThread, makeWorkerThread)
}
