import { readFile } from 'node:fs/promises'
import { dirname, isAbsolute, join } from 'node:path'
import { writeFileAtomic } from '../lib/atomicFile'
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
  return file && readFile(file, 'utf8').catch(() => null)
}

/** For each draft that is being written, the latest text that came meanwhile. */
const waiting = new Map<string, string | null>()

/**
 * Screens save on every change, so a text that waits for the running write gives way to a newer
 * one. Never fails: the screen still has its work, and saves it again with the next change.
 */
export async function saveDraft(projectDir: string, name: string, text: string) {
  const file = draftPath(projectDir, name)
  if (!file) return
  if (waiting.has(file)) {
    waiting.set(file, text)
    return
  }
  let next: string | null = text
  while (next !== null) {
    waiting.set(file, null)
    await writeDraft(file, next)
    next = waiting.get(file) ?? null
  }
  waiting.delete(file)
}

async function writeDraft(file: string, text: string) {
  try {
    await makeFolder(dirname(file))
    await writeFileAtomic(file, text)
  } catch (error) {
    log.warn('[draft] not saved', file, error)
  }
}
