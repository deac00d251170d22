import type { z } from 'zod'
import { textOrNull } from '../../common/checks'
import { parseJsonOrNull } from '../../common/parseJsonOrNull'
import type { DraftName } from '../../common/projects'
import { invokeDraftLoad, invokeDraftSave, invokeDraftSetAside } from '../client/ipcClient'
import { logError } from '../client/logging'
import { recall } from '../kit/remember'
import { saveInBackground, unsavedText } from './backgroundSaves'

/**
 * The user's unfinished work as it was last saved; null when there is none. Fails while it can't be
 * read, so that the project doesn't open and nothing takes its place. `legacyKey` names the browser
 * storage in which earlier versions kept it.
 */
export async function loadProjectDraft<Draft>(
  projectDir: string,
  name: DraftName,
  form: z.ZodType<Draft>,
  legacyKey?: string,
): Promise<Draft | null> {
  const read = (text: string | null) => {
    const stored = parseJsonOrNull(text ?? '')
    return stored === null ? null : (form.safeParse(stored).data ?? null)
  }
  const text = unsavedText(projectDir, name) ?? (await invokeDraftLoad(projectDir, name))
  if (text === null) return legacyKey ? read(recall(legacyKey, textOrNull)) : null
  const draft = read(text)
  if (draft === null && text !== 'null') {
    logError(`[draft] ${name} is none, and is set aside`)
    await invokeDraftSetAside(projectDir, name)
  }
  return draft
}

/** Called on every change: the host writes the latest state only. Null empties the draft. */
export const saveProjectDraft = (projectDir: string, name: DraftName, draft: unknown): void =>
  saveInBackground({
    projectDir,
    name,
    text: JSON.stringify(draft),
    store: (dir, latest) => invokeDraftSave(dir, name, latest),
  })

/** A tool's settings (`settings` in `common/checks.ts`) as the user left them in this project. */
export const loadProjectSettings = async <Settings>(
  projectDir: string,
  name: DraftName,
  form: z.ZodType<Settings>,
  legacyKey?: string,
): Promise<Settings> =>
  (await loadProjectDraft(projectDir, name, form, legacyKey)) ?? form.parse(null)

/** Called on every change. */
export const saveProjectSettings = (projectDir: string, name: DraftName, settings: object): void =>
  saveProjectDraft(projectDir, name, settings)
