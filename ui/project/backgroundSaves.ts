import { createAtom } from '@xstate/store-react'
import { toast } from 'sonner'
import { fileProblemIn, isFailure } from '../../common/errors'
import type { FileProblem } from '../../common/media'
import { type DraftName, type Move, movedPath, withMovedPaths } from '../../common/projects'
import { invokeDraftSetAside } from '../client/ipcClient'
import { describeError, logError } from '../client/logging'
import { i18n } from '../i18n/i18n'
import { baseName } from '../kit/format'
import { fileProblemText } from '../media/fileProblems'

const RETRY_AFTER_MS = 5000
const QUIET_MS = 800
/** What would be lost at most if the computer went off while the user goes on typing. */
const LONGEST_UNSAVED_MS = 3000

/** A slow disk may take minutes; whoever asks for the last changes is told before. */
const LONGEST_LAST_SAVE_MS = 5000

/** The latest state of something that the user made in a project. */
interface Change {
  projectDir: string
  name: string
  /** As JSON. */
  text: string
  store(projectDir: string, text: string): Promise<unknown>
}

/** What is not on the disk yet, also of projects that were closed since. */
const unsaved = new Map<string, Change>()

/** Of projects whose folders were found in another place. */
const moves: Move[] = []
/** Settled when they are known, and what is unsaved has followed. */
let search: Promise<unknown> = Promise.resolve()

/** Folders of projects that were not where they should be when something was last saved there. */
export const missingFolders = createAtom<readonly string[]>([])

/** What would replace the changes of another computer, by its key, with the draft that these are in. */
const contested = createAtom<ReadonlyMap<string, ContestedDraft>>(new Map())
interface ContestedDraft {
  projectDir: string
  draft: DraftName
}

/** Folders of projects in which the user has to choose between their changes and those of another computer. */
export const contestedFolders = createAtom(() =>
  [...contested.get().values()].map(({ projectDir }) => projectDir),
)

let retry: ReturnType<typeof setTimeout> | undefined
/** What the user sees at this moment. */
const toldText = createAtom<string | null>(null)

const keyOf = (projectDir: string, name: string) => `${projectDir} ${name}`

/** Stores it now and until it succeeds. A later state with the same name takes its place. */
export function saveInBackground(change: Change): void {
  const { projectDir, name, text, store } = change
  const follow = (path: string) => movedPath(path, moves)
  const dir = follow(projectDir)
  const followed = (moves.length > 0 && withMovedPaths(text, follow)) || text
  const latest = { projectDir: dir, name, text: followed, store }
  unsaved.set(keyOf(dir, name), latest)
  attempt(latest)
}

/** What the user is just changing, and how it is saved. */
const changing = new Map<string, () => void>()
let pause: ReturnType<typeof setTimeout> | undefined
let limit: ReturnType<typeof setTimeout> | undefined

/**
 * For what changes with every key: `save` is called after a pause, every few seconds where there is none, or as
 * soon as anybody wants all to be saved.
 */
export function saveWhenQuiet(projectDir: string, name: string, save: () => void): void {
  changing.set(keyOf(projectDir, name), save)
  clearTimeout(pause)
  pause = setTimeout(saveChanging, QUIET_MS)
  limit ??= setTimeout(saveChanging, LONGEST_UNSAVED_MS)
}

addEventListener('pagehide', saveChanging) // also when the page is only loaded anew

function saveChanging() {
  clearTimeout(pause)
  clearTimeout(limit)
  limit = undefined
  const all = [...changing.values()]
  changing.clear()
  for (const save of all) save()
}

/** What the disk doesn't have yet; null when it has the latest state. */
export function unsavedText(projectDir: string, name: string): string | null {
  saveChanging()
  return unsaved.get(keyOf(projectDir, name))?.text ?? null
}

/** Tries once more, and answers whether the disk has the latest state. */
export async function isSaved(projectDir: string, name: string): Promise<boolean> {
  saveChanging()
  const change = unsaved.get(keyOf(projectDir, name))
  return !change || ((await attempt(change)) && isSaved(projectDir, name)) // there may be a later one
}

/** Saves all of it where the folders of projects are found. */
export function followUnsaved<Found extends { moves: Move[] }>(
  finding: Promise<Found>,
): Promise<Found> {
  const following = finding.then((found) => {
    saveChanging()
    moves.push(...found.moves)
    const changes = [...unsaved.values()]
    unsaved.clear()
    contested.set(new Map())
    for (const change of changes) saveInBackground(change)
    return found
  })
  search = following.catch(() => {})
  return following
}

/** What another computer has changed there is set aside, and what waits here takes its place. */
export async function replaceTheirs(folder: string): Promise<void> {
  for (const { projectDir, draft } of contested.get().values()) {
    if (projectDir === folder) await invokeDraftSetAside(folder, draft)
  }
  await isAllSaved()
}

/** What waits here is given up. Whoever works with it has to load it again. */
export function takeTheirs(folder: string): void {
  saveChanging()
  for (const [key, { projectDir }] of contested.get()) {
    if (projectDir === folder) settle(key, hideFailure)
  }
}

/** A new project has this folder: what waits for the one before would take the place of its own. */
export function forgetUnsaved(projectDir: string): void {
  for (const [key, change] of unsaved) {
    if (change.projectDir === projectDir) settle(key, hideFailure)
  }
  noteFolder(projectDir, true)
}

/** Answers whether there is nothing left to do for this state. */
async function attempt(change: Change): Promise<boolean> {
  const { projectDir, name, text, store } = change
  const key = keyOf(projectDir, name)
  const isLatest = () => unsaved.get(key) === change
  try {
    // The host takes nothing for the old folder of a project that is just getting another one.
    await store(projectDir, text).finally(() => search)
    if (!isLatest()) return true
    settle(key, tellSaved)
    // Some of it lies elsewhere, and is saved also while the folder is missing.
    const isWaiting = [...unsaved.values()].some((other) => other.projectDir === projectDir)
    if (!isWaiting) noteFolder(projectDir, true)
    return true
  } catch (error) {
    if (!isLatest()) return true
    if (isFailure(error, 'InvalidInputError')) {
      noteFolder(projectDir, true)
      settle(key, hideFailure) // its project was deleted
      return true
    }
    const problem = fileProblemIn(error)
    noteFolder(projectDir, problem !== 'PROJECT_GONE')
    const draft = isFailure(error, 'ChangedElsewhereError') && error.reason
    noteContested(key, draft ? { projectDir, draft } : null)
    // Where several things fail, the first speaks for all.
    if (unsaved.values().next().value === change) tellFailure(change, problem, error)
    retry ??= setTimeout(attemptAll, RETRY_AFTER_MS)
    return false
  }
}

function noteFolder(projectDir: string, isThere: boolean) {
  const missing = missingFolders.get()
  if (missing.includes(projectDir) !== isThere) return
  const others = missing.filter((dir) => dir !== projectDir)
  missingFolders.set(isThere ? others : [...others, projectDir])
}

function noteContested(key: string, draft: ContestedDraft | null) {
  const others = new Map(contested.get())
  if (others.delete(key) || draft) contested.set(draft ? others.set(key, draft) : others)
}

async function attemptAll() {
  clearTimeout(retry)
  retry = undefined
  const ends = await Promise.all([...unsaved.values()].map(attempt))
  return !ends.includes(false)
}

function settle(key: string, endTelling: () => void) {
  unsaved.delete(key)
  noteContested(key, null)
  if (unsaved.size > 0) return
  clearTimeout(retry)
  retry = undefined
  if (isSaveFailing.get()) endTelling()
  toldText.set(null)
}

/** Whether the disk doesn't take something at this moment. */
export const isSaveFailing = createAtom(() => toldText.get() !== null)

/** Tries once more, and answers whether everything is on the disk. */
export async function isAllSaved(): Promise<boolean> {
  const late = new Promise<false>((resolve) => setTimeout(resolve, LONGEST_LAST_SAVE_MS, false))
  saveChanging()
  while (unsaved.size > 0) {
    // More may be saved meanwhile.
    if (!(await Promise.race([attemptAll(), late]))) return false
  }
  return true
}

// What the user is told

const TOAST = 'background-saves'

/** Once for each reason, however often it fails. */
function tellFailure({ projectDir }: Change, problem: FileProblem | undefined, error: unknown) {
  const title = i18n.t('saving.failed', { folder: baseName(projectDir) })
  const description = isFailure(error, 'ChangedElsewhereError')
    ? i18n.t('saving.contested')
    : [fileProblemText(problem), i18n.t('saving.retrying')].filter(Boolean).join(' ')
  if (title + description === toldText.get()) return
  toldText.set(title + description)
  logError(`[save] failed: ${describeError(error)}`)
  toast.error(title, { id: TOAST, description, duration: Infinity })
}

/** For a screen that says so itself. */
export const hideFailure = () => void toast.dismiss(TOAST)

const tellSaved = () =>
  void toast.success(i18n.t('saving.saved'), { id: TOAST, description: null, duration: 4000 })
