import { access } from 'node:fs/promises'
import { dirname, isAbsolute, join } from 'node:path'
import { DRAFT_NAMES, type DraftName, draftPlace } from '../../../common/projects'
import { enqueue, enqueueWrite, readFileGraceful } from '../../lib/atomicFile'
import { makeFolder, moveFile } from '../../lib/files'

const draftPath = (projectDir: string, name: string) =>
  isAbsolute(projectDir) && DRAFT_NAMES.some((known) => known === name)
    ? join(projectDir, `${draftPlace(name as DraftName)}.json`)
    : null

/** The draft as it was saved, or null when there is none. Fails where it can't be read. */
export async function loadDraft(projectDir: string, name: string) {
  const file = draftPath(projectDir, name)
  return file && readFileGraceful(file)
}

/** Anything else than a known draft is left out. */
export async function saveDraft(projectDir: string, name: string, text: string) {
  const file = draftPath(projectDir, name)
  if (!file) return
  await enqueueWrite(file, text, async () => {
    // Where its drive is unplugged, the project's folder made anew would be on another disk.
    await access(projectDir)
    await makeFolder(dirname(file))
  })
}

/** Gives what is no draft another name, so that the next save doesn't replace it. */
export async function setDraftAside(projectDir: string, name: string) {
  const file = draftPath(projectDir, name)
  if (file) await enqueue(file, () => moveFile(file, `${file}.damaged`))
}
