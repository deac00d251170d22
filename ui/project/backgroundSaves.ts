import { createAtom } from '@xstate/store-react'
import { toast } from 'sonner'
import { isFailure } from '../../common/errors'
import type { FileProblem } from '../../common/media'
import { describeError, logError } from '../client/logging'
import { i18n } from '../i18n/i18n'
import { fileProblemText } from '../media/fileProblems'

const RETRY_AFTER_MS = 5000

/** A slow disk may take minutes; whoever asks for the last changes is told before. */
const LONGEST_LAST_SAVE_MS = 5000

type Store = () => Promise<unknown>

/** How to store the latest state of each thing that is not on the disk yet. */
const unsaved = new Map<string, Store>()

/** `settling` while something is not on the disk yet. */
export const savePhase = createAtom<'settling' | 'idle'>('idle')

let retry: ReturnType<typeof setTimeout> | undefined
/** What the user sees at this moment. */
let toldText: string | null = null

/**
 * Stores the latest state of something that the user made, now and until it succeeds. A later state
 * with the same name takes its place.
 */
export function saveInBackground(name: string, store: Store): void {
  unsaved.set(name, store)
  savePhase.set('settling')
  attempt(name, store)
}

async function attempt(name: string, store: Store) {
  const isLatest = () => unsaved.get(name) === store
  try {
    await store()
    if (isLatest()) settle(name)
  } catch (error) {
    if (!isLatest()) return
    if (isFailure(error, 'InvalidInputError')) return settle(name) // its project was deleted
    tellFailure(error)
    retry ??= setTimeout(attemptAll, RETRY_AFTER_MS)
  }
}

function attemptAll() {
  clearTimeout(retry)
  retry = undefined
  return Promise.all(Array.from(unsaved, ([name, store]) => attempt(name, store)))
}

function settle(name: string) {
  unsaved.delete(name)
  if (unsaved.size > 0) return
  if (toldText !== null) tellSaved()
  rest()
}

function rest() {
  clearTimeout(retry)
  retry = undefined
  toldText = null
  savePhase.set('idle')
}

/** Whether the disk doesn't take something at this moment. */
export const isSaveFailing = (): boolean => toldText !== null

/** Tries once more, and answers whether everything is on the disk. */
export async function isAllSaved(): Promise<boolean> {
  if (unsaved.size === 0) return true
  const longest = new Promise((resolve) => setTimeout(resolve, LONGEST_LAST_SAVE_MS))
  await Promise.race([attemptAll(), longest])
  return unsaved.size === 0
}

/** The project of these changes is closed. The user knows what is lost. */
export function forgetUnsaved(): void {
  unsaved.clear()
  if (toldText !== null) toast.dismiss(TOAST)
  rest()
}

// What the user is told

const TOAST = 'background-saves'

/** By the system's code. */
const PROBLEMS: Record<string, FileProblem> = {
  ENOSPC: 'DISK_FULL',
  EDQUOT: 'DISK_FULL',
  EROFS: 'NOT_WRITABLE',
  EACCES: 'NOT_WRITABLE',
  EPERM: 'NOT_WRITABLE',
  ENOENT: 'PROJECT_GONE',
  ENOTDIR: 'PROJECT_GONE',
  EIO: 'NO_ANSWER',
  ENODEV: 'NO_ANSWER',
  ENXIO: 'NO_ANSWER',
}

function problemOf(error: unknown): FileProblem | undefined {
  if (isFailure(error, 'SilentFolderError')) return 'NO_ANSWER'
  return isFailure(error, 'IoError') ? PROBLEMS[error.reason ?? ''] : undefined
}

/** Once for each reason, however often it fails. */
function tellFailure(error: unknown) {
  const why = fileProblemText(problemOf(error))
  const text = [why, i18n.t('saving.retrying')].filter(Boolean).join(' ')
  if (text === toldText) return
  toldText = text
  logError(`[save] failed: ${describeError(error)}`)
  toast.error(i18n.t('saving.failed'), { id: TOAST, description: text, duration: Infinity })
}

const tellSaved = () =>
  toast.success(i18n.t('saving.saved'), { id: TOAST, description: null, duration: 4000 })
