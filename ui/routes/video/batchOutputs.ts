import type { TaskResult } from '../../../common/media'
import { invokeFsStat } from '../../app/client/ipcClient'
import { baseName, formatMegabytes } from '../../kit/format'

/** A finished video, as lists show it. */
export interface BatchOutput {
  id: string
  name: string
  sizeLabel: string
  path: string
}

const sizeLabel = (path: string) =>
  invokeFsStat(path).then(
    ({ size }) => formatMegabytes(size),
    () => 'unknown',
  )

/** The videos that were made, in the order of the results. */
export const collectOutputs = (results: TaskResult[]): Promise<BatchOutput[]> =>
  Promise.all(
    results
      .filter(({ success }) => success)
      .map(async ({ output_path: path }) => ({
        id: crypto.randomUUID(),
        name: baseName(path),
        sizeLabel: await sizeLabel(path),
        path,
      })),
  )
