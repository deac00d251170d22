import type { z } from 'zod'
import { textOrNull } from '../../common/checks'
import { isFailure } from '../../common/errors'
import { parseJsonOrNull } from '../../common/parseJsonOrNull'
import { type DraftName, isNewerDraft, type StoredDraft } from '../../common/projects'
import { invokeDraftLoad, invokeDraftLook, invokeDraftSave } from '../client/ipcClient'
import { logError } from '../client/logging'
import { taggedErrorClass } from '../client/taggedError'
import { recall } from '../kit/remember'
import { saveInBackground, unsavedText } from './backgroundSaves'

/** It stays as it is until the user has its tool begin anew. */
export class UnreadableDraft extends taggedErrorClass('UnreadableDraft')<{
  projectDir: string
  name: DraftName
  /** A later version of the application has saved it. */
  isNewer: boolean
}> {
  override get message(): string {
    return this.name
  }
}

/** A file that is damaged or locked, and not its whole drive or folder. */
const isOfFile = (error: unknown) => isFailure(error, 'IoError') && error.reason !== 'PROJECT_GONE'

/** Of the host's way to read a draft. */
export const orUnreadable = (projectDir: string, name: DraftName) => (error: unknown) => {
  throw isOfFile(error) ? new UnreadableDraft({ projectDir, name, isNewer: false }) : error
}

/** Keeps what a later version has stored out of hands that would drop a part of it. */
export function refuseNewer(projectDir: string, name: DraftName, stored: unknown): void {
  if (isNewerDraft(name, stored)) throw new UnreadableDraft({ projectDir, name, isNewer: true })
}

/**
 * The user's unfinished work as it was last saved; null when there is none. Fails with an
 * `UnreadableDraft` where it can't be understood. `legacyKey` names the browser storage in which earlier
 * versions kept it.
 */
export async function loadProjectDraft<Draft>(
  projectDir: string,
  name: DraftName,
  form: z.ZodType<Draft>,
  legacyKey?: string,
): Promise<Draft | null> {
  const latest = await latestDraft(invokeDraftLoad, projectDir, name, form)
  if (latest !== undefined || !legacyKey) return latest ?? null
  return form.safeParse(parseJsonOrNull(recall(legacyKey, textOrNull) ?? '')).data ?? null
}

/** The same for whoever doesn't go on with it: a save here still replaces only what was loaded before. */
export const lookAtProjectDraft = async <Draft>(
  projectDir: string,
  name: DraftName,
  form: z.ZodType<Draft>,
): Promise<Draft | null> => (await latestDraft(invokeDraftLook, projectDir, name, form)) ?? null

async function latestDraft<Draft>(
  read: typeof invokeDraftLoad,
  projectDir: string,
  name: DraftName,
  form: z.ZodType<Draft>,
) {
  const unsaved = unsavedText(projectDir, name)
  return unsaved === null
    ? loadStoredDraft(projectDir, name, form, read)
    : readDraft(projectDir, name, form, unsaved)
}

/** What the disk has, whatever waits to be saved; undefined when there is no file. */
export async function loadStoredDraft<Draft>(
  projectDir: string,
  name: DraftName,
  form: z.ZodType<Draft>,
  read = invokeDraftLoad,
): Promise<Draft | null | undefined> {
  const text = await read(projectDir, name).catch(orUnreadable(projectDir, name))
  return text === null ? undefined : readDraft(projectDir, name, form, text)
}

/**
 * What another computer has saved meanwhile, for whoever joins it with what is here, at once: from then on, a save
 * replaces it. Fails where it can't be read, and then none does.
 */
export async function loadTheirDraft<Draft>(
  projectDir: string,
  name: DraftName,
  form: z.ZodType<Draft>,
): Promise<Draft | null | undefined> {
  await loadStoredDraft(projectDir, name, form, invokeDraftLook)
  return loadStoredDraft(projectDir, name, form)
}

function readDraft<Draft>(
  projectDir: string,
  name: DraftName,
  form: z.ZodType<Draft>,
  text: string,
): Draft | null {
  if (text === 'null') return null
  const stored = parseJsonOrNull(text)
  refuseNewer(projectDir, name, stored)
  const { data } = form.safeParse(stored)
  if (stored !== null && data !== undefined) return data
  logError(`[draft] ${name} can't be read`)
  throw new UnreadableDraft({ projectDir, name, isNewer: false })
}

/** Called on every change: the host writes the latest state only. Null empties the draft. */
export const saveProjectDraft = <Name extends DraftName>(
  projectDir: string,
  name: Name,
  draft: StoredDraft<Name> | null,
): void =>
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
export const saveProjectSettings = <Name extends DraftName>(
  projectDir: string,
  name: Name,
  settings: StoredDraft<Name> & object,
): void => saveProjectDraft(projectDir, name, settings)
