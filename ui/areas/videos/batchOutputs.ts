/*
 * Turns the results of a batch into list entries, and keeps those entries as a project draft that
 * is checked again when it is read.
 */
import type { TaskResult } from '../../../common/media'
import { parseJsonOrNull } from '../../../common/parseJsonOrNull'
import { invokeFsExists, invokeFsStat } from '../../client/ipcClient'
import { baseName, formatMegabytes } from '../../kit/format'
import { hasFields } from '../../kit/hasFields'
import { loadProjectDraft, saveProjectDraft } from '../../project/projectDraft'

/** A finished video, as lists show it. */
export interface BatchOutput {
  /**
   * Made anew on each collecting, so the same video collected twice has two ids.
   */
  id: string
  name: string
  sizeLabel: string
  path: string
}

/**
 * A size that can't be read becomes 'unknown'. If this rejected instead, `Promise.all` in
 * `collectOutputs` would lose the whole list over one file.
 */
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

const isBatchOutput = (entry: unknown): entry is BatchOutput =>
  hasFields(entry, { id: 'string', name: 'string', sizeLabel: 'string', path: 'string' })

/** The videos that a project's last batch made, as far as they are still there. */
export async function loadBatchOutputs(projectDir: string): Promise<BatchOutput[]> {
  const text = await loadProjectDraft(projectDir, 'batch-outputs')
  const entries = text === null ? null : parseJsonOrNull(text)
  // No draft, broken JSON and JSON that is no array end as an empty list; in an array, just the
  // malformed entries are dropped.
  const outputs = Array.isArray(entries) ? entries.filter(isBatchOutput) : []
  // A failed check counts as existing, so an entry goes only when the host answers that its file
  // is gone.
  const exist = await Promise.all(outputs.map(({ path }) => invokeFsExists(path).catch(() => true)))
  return outputs.filter((_, index) => exist[index])
}

export const saveBatchOutputs = (projectDir: string, outputs: BatchOutput[]): void =>
  saveProjectDraft(projectDir, 'batch-outputs', JSON.stringify(outputs))
