import { z } from 'zod'
import { text } from '../../../../common/checks'
import type { StoredDraft } from '../../../../common/projects'
import { invokeDraftSave } from '../../../client/ipcClient'
import { loadProjectSettings } from '../../../project/projectDraft'

/** Shorter ones stay where they are. */
const LONG_PICTURE = 20_000

/** One that is left in a design says that its picture is missing. */
export const isReference = (value: unknown): value is string =>
  typeof value === 'string' && /^picture:[\da-f-]{36}$/.test(value)

/** All of this run, also those that no disk has taken yet. */
const pictures = new Map<string, string>()
const references = new Map<string, string>()

function know(reference: string, picture: string) {
  pictures.set(reference, picture)
  references.set(picture, reference)
}

export interface TitlePictures {
  /** As JSON, with references in place of long pictures. */
  toText(draft: object): string
  /** With the pictures themselves, as far as they are there. */
  restore<Stored>(stored: Stored): Stored
  /** Called before anything is stored that refers to them. */
  save(projectDir: string): Promise<void>
}

/**
 * The pictures in the designs of a project. They are large and never change, while the designs are
 * stored with every movement of a slider. So they have a file of their own.
 */
export async function loadTitlePictures(projectDir: string): Promise<TitlePictures> {
  const form = z.record(text, text).catch({})
  const stored = await loadProjectSettings(projectDir, 'title-pictures', form)
  for (const [reference, picture] of Object.entries(stored)) know(reference, picture)
  let saved = new Set(Object.keys(stored))
  const used = new Set<string>()

  function refer(picture: string) {
    const reference = references.get(picture) ?? `picture:${crypto.randomUUID()}`
    know(reference, picture)
    used.add(reference)
    return reference
  }

  let saving = Promise.resolve()
  async function saveMissing(dir: string) {
    if ([...used].every((reference) => saved.has(reference))) return
    const all = new Set(used)
    const entries = [...all].map((reference) => [reference, pictures.get(reference)])
    const draft = Object.fromEntries(entries) satisfies StoredDraft<'title-pictures'>
    await invokeDraftSave(dir, 'title-pictures', JSON.stringify(draft))
    saved = all
  }
  return {
    toText: (draft) =>
      JSON.stringify(draft, (_, value) => {
        const isLong = typeof value === 'string' && value.length > LONG_PICTURE
        return isLong && value.startsWith('data:image/') ? refer(value) : value
      }),
    restore: (value) =>
      JSON.parse(JSON.stringify(value), (_, part) => {
        const picture = isReference(part) && pictures.get(part)
        if (!picture) return part
        used.add(part)
        return picture
      }),
    save(dir) {
      saving = saving.catch(() => {}).then(() => saveMissing(dir))
      return saving
    },
  }
}
