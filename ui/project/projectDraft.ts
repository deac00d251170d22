import type { DraftName } from '../../common/projects'
import { invokeDraftLoad, invokeDraftSave } from '../client/ipcClient'
import { describeError, logError } from '../client/logging'

/**
 * A screen's unfinished work, as it was last saved; null when there is none. Never fails.
 * `legacyKey` names the browser storage in which earlier versions kept it.
 */
export async function loadProjectDraft(
  projectDir: string,
  name: DraftName,
  legacyKey?: string,
): Promise<string | null> {
  try {
    const text = await invokeDraftLoad(projectDir, name)
    if (typeof text === 'string') return text
  } catch (error) {
    logError(`[draft] loading ${name} failed: ${describeError(error)}`)
  }
  try {
    return legacyKey ? localStorage.getItem(legacyKey) : null
  } catch {
    return null
  }
}

/** Called on every change: the host writes the latest text only. Null empties the draft. */
export function saveProjectDraft(projectDir: string, name: DraftName, text: string | null): void {
  invokeDraftSave(projectDir, name, text ?? 'null').catch((error) =>
    logError(`[draft] saving ${name} failed: ${describeError(error)}`),
  )
}
