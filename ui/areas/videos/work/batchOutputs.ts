import { z } from 'zod'
import { listOf, text } from '../../../../common/checks'
import type { TaskResult } from '../../../../common/media'
import { VIDEOS_DIR } from '../../../../common/projects'
import { invokeFsExists, invokeFsStat, joinHostPath } from '../../../client/ipcClient'
import { baseName, formatMegabytes } from '../../../kit/format'
import { loadProjectDraft, saveProjectDraft } from '../../../project/projectDraft'
import { storedFile } from '../../../project/storedFiles'

/** A finished video, as lists show it. */
const batchOutput = z.object({ id: text, name: text, sizeLabel: text, path: text })
export type BatchOutput = z.infer<typeof batchOutput>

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

const batchOutputs = listOf(batchOutput)

/** The videos that a project's last batch made, as far as they are still there. */
export async function loadBatchOutputs(projectDir: string): Promise<BatchOutput[]> {
  const stored = (await loadProjectDraft(projectDir, 'batch-outputs', batchOutputs)) ?? []
  const videosDir = joinHostPath(projectDir, VIDEOS_DIR)
  const outputs = stored.flatMap((output) => {
    const path = storedFile(videosDir, output.path)
    return path ? { ...output, path } : []
  })
  const exist = await Promise.all(outputs.map(({ path }) => invokeFsExists(path).catch(() => true)))
  return outputs.filter((_, index) => exist[index])
}

export const saveBatchOutputs = (projectDir: string, outputs: BatchOutput[]): void =>
  saveProjectDraft(projectDir, 'batch-outputs', outputs)
