import { dirname, isAbsolute, join } from 'node:path'
import { enqueue, readFileGraceful, writeFileAtomic } from '../lib/atomicFile'
import { makeFolder } from '../lib/files'
import { log } from '../lib/log'

const DRAFT_NAMES = ['scene', 'title', 'tiktok-compose', 'batch-outputs']

const draftPath = (projectDir: string, name: string) =>
  isAbsolute(projectDir) && DRAFT_NAMES.includes(name)
    ? join(projectDir, '.drafts', `${name}.json`)
    : null

/** The draft as it was saved, or null when there is none to be read. */
export async function loadDraft(projectDir: string, name: string) {
  const file = draftPath(projectDir, name)
  return file && readFileGraceful(file).catch(() => null)
}

/** The texts that wait for the running write of their draft. */
const waiting = new Map<string, string>()

/**
 * Screens save on every change, so a text that still waits gives way to a newer one. Never fails:
 * the screen still has its work, and saves it again with the next change.
 */
export async function saveDraft(projectDir: string, name: string, text: string) {
  const file = draftPath(projectDir, name)
  if (!file) return
  const isQueued = waiting.has(file)
  waiting.set(file, text)
  if (!isQueued) await enqueue(file, () => writeWaiting(file))
}

async function writeWaiting(file: string) {
  const text = waiting.get(file) ?? ''
  waiting.delete(file)
  try {
    await makeFolder(dirname(file))
    await writeFileAtomic(file, text)
  } catch (error) {
    log.warn('[draft] not saved', file, error)
  }
}
