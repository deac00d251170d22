import { createHash } from 'node:crypto'
import { access } from 'node:fs/promises'
import { dirname, isAbsolute, join } from 'node:path'
import { parseJsonOrNull } from '../../common/parseJsonOrNull'
import { DRAFT_VERSIONS, type DraftName, draftPlace, isNewerDraft } from '../../common/projects'
import { enqueue, enqueueWrite, readFileGraceful, readIfThere, writeFileAtomic } from './atomicFile'
import { ChangedElsewhereError } from './errors'
import { exists, makeFolder, moveFile } from './files'

/**
 * What the page knows of each draft, as a digest by its file. Another computer may change them too, on a
 * shared drive or through a program that keeps folders alike; such programs also touch the times of files.
 */
const known = new Map<string, string>()

const digestOf = (text: string) => createHash('sha256').update(text).digest('base64')

const isName = (name: string): name is DraftName => Object.hasOwn(DRAFT_VERSIONS, name)

/** Without its ending. Null for anything else than a draft. */
const placeOf = (projectDir: string, name: string) =>
  isAbsolute(projectDir) && isName(name) ? join(projectDir, draftPlace(name)) : null

/** A later save replaces no more than it did before. */
export async function lookAtDraft(projectDir: string, name: string): Promise<string | null> {
  const place = placeOf(projectDir, name)
  return place && readFileGraceful(`${place}.json`)
}

/** The draft as it was saved, or null when there is none. Fails where it can't be read. */
export async function loadDraft(projectDir: string, name: string): Promise<string | null> {
  const place = placeOf(projectDir, name)
  if (!place) return null
  const file = `${place}.json`
  return enqueue(file, async () => {
    const text = await readIfThere(file)
    // The page understands only a part of what a newer version has stored, and must not replace it.
    const isNewer = text !== null && isNewerDraft(name as DraftName, parseJsonOrNull(text))
    if (isNewer) known.delete(file)
    else if (text !== null) known.set(file, digestOf(text))
    return text
  })
}

/** Replaces only what was last read or written here. */
export async function saveDraft(projectDir: string, name: string, text: string): Promise<void> {
  const place = placeOf(projectDir, name)
  if (!place) return
  const file = `${place}.json`
  await enqueueWrite(file, text, async (latest) => {
    // Where its drive is unplugged, the project's folder made anew would be on another disk.
    await access(projectDir)
    await makeFolder(dirname(file))
    const there = await readIfThere(file)
    if (there !== null) {
      if (digestOf(latest) === known.get(file)) return // nothing has changed here
      if (there !== latest && digestOf(there) !== known.get(file)) {
        throw new ChangedElsewhereError({ reason: name as DraftName })
      }
    }
    await writeFileAtomic(file, latest)
    known.set(file, digestOf(latest))
  })
}

/** Gives a draft a name of its own, so that the next save replaces neither it nor one from before. */
export async function setDraftAside(projectDir: string, name: string): Promise<void> {
  const place = placeOf(projectDir, name)
  if (!place) return
  await enqueue(`${place}.json`, async () => {
    if (!(await exists(`${place}.json`))) return
    let number = 1
    while (await exists(`${place}.old-${number}.json`)) number++
    await moveFile(`${place}.json`, `${place}.old-${number}.json`)
  })
}

/** Goes on with a project that was moved, once the paths in its files were changed. */
export async function followDrafts(from: string, to: string): Promise<void> {
  for (const name of Object.keys(DRAFT_VERSIONS)) {
    if (known.delete(`${placeOf(from, name)}.json`)) await loadDraft(to, name)
  }
}
