import { dirname, isAbsolute, join } from 'node:path'
import { DRAFT_NAMES } from '../../../common/projects'
import { enqueueWrite, readFileGraceful } from '../../lib/atomicFile'
import { makeFolder } from '../../lib/files'
import { log } from '../../lib/log'

const draftPath = (projectDir: string, name: string) =>
  isAbsolute(projectDir) && DRAFT_NAMES.some((known) => known === name)
    ? join(projectDir, '.drafts', `${name}.json`)
    : null

/** The draft as it was saved, or null when there is none to be read. */
export async function loadDraft(projectDir: string, name: string) {
  const file = draftPath(projectDir, name)
  return file && readFileGraceful(file).catch(() => null)
}

/** Never fails: the screen still has its work, and saves it again with the next change. */
export async function saveDraft(projectDir: string, name: string, text: string) {
  const file = draftPath(projectDir, name)
  if (!file) return
  await enqueueWrite(file, text, () => makeFolder(dirname(file))).catch((error) =>
    log.warn('[draft] not saved', file, error),
  )
}
