import type { z } from 'zod'
import { textOrNull } from '../../common/checks'
import { parseJsonOrNull } from '../../common/parseJsonOrNull'
import type { DraftName } from '../../common/projects'
import { invokeDraftLoad, invokeDraftSave } from '../client/ipcClient'
import { describeError, logError } from '../client/logging'
import { recall } from '../kit/remember'
import { saveInBackground, unsavedText } from './backgroundSaves'

/**
 * A screen's unfinished work, as it was last saved; null when there is none. Never fails.
 * `legacyKey` names the browser storage in which earlier versions kept it.
 */
export async function loadProjectDraft(
  projectDir: string,
  name: DraftName,
  legacyKey?: string,
): Promise<string | null> {
  const unsaved = unsavedText(projectDir, name)
  if (unsaved !== null) return unsaved
  try {
    const text = await invokeDraftLoad(projectDir, name)
    if (typeof text === 'string') return text
  } catch (error) {
    logError(`[draft] loading ${name} failed: ${describeError(error)}`)
  }
  return legacyKey ? recall(legacyKey, textOrNull) : null
}

/** Called on every change: the host writes the latest text only. Null empties the draft. */
export const saveProjectDraft = (projectDir: string, name: DraftName, text: string | null): void =>
  saveInBackground({
    projectDir,
    name,
    text: text ?? 'null',
    store: (dir, latest) => invokeDraftSave(dir, name, latest),
  })

/** A tool's settings (`settings` in `common/checks.ts`) as the user left them in this project. */
export const loadProjectSettings = async <Settings>(
  projectDir: string,
  name: DraftName,
  form: z.ZodType<Settings>,
  legacyKey?: string,
): Promise<Settings> =>
  form.parse(parseJsonOrNull((await loadProjectDraft(projectDir, name, legacyKey)) ?? ''))

/** Called on every change. */
export const saveProjectSettings = (projectDir: string, name: DraftName, settings: object): void =>
  saveProjectDraft(projectDir, name, JSON.stringify(settings))
