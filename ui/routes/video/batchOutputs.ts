import { Effect } from 'effect'
import type { TaskResult } from '../../../common/media'
import { baseName, formatMegabytes } from '../../kit/format'

/** A finished video, as lists show it. */
export interface BatchOutput {
  id: string
  name: string
  sizeLabel: string
  path: string
}

const toOutput = ({ output_path: path }: TaskResult) =>
  Effect.tryPromise(() => api.fs.stat(path)).pipe(
    Effect.map(({ size }) => formatMegabytes(size)),
    Effect.orElseSucceed(() => 'unknown'),
    Effect.map(
      (sizeLabel): BatchOutput => ({
        id: crypto.randomUUID(),
        name: baseName(path),
        sizeLabel,
        path,
      }),
    ),
  )

/** The videos that were made, in the order of the results. */
export const collectOutputs = (results: TaskResult[]): Effect.Effect<BatchOutput[]> =>
  Effect.forEach(
    results.filter(({ success }) => success),
    toOutput,
    { concurrency: 'unbounded' },
  )
