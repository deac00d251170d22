import { createAtom } from '@xstate/store-react'
import { toast } from 'sonner'
import { isUnderWay, outcomeOf } from '../../../common/tiktok/outcome'
import { invokeTiktokHeldNote, invokeTiktokUploadJobStates } from '../../client/ipcClient'
import { describeError, inBackground, logError } from '../../client/logging'
import { i18n } from '../../i18n/i18n'
import { baseName } from '../../kit/format'
import { isReplacedBy } from '../../project/outputNames'
import { workIn } from '../../project/work'
import { listWaitingAt, type WaitingVideo } from './waitingVideos'
import { heldFiles } from './work/heldFiles'
import { tellEarlier } from './work/tellEarlier'
import type { UploadRow } from './work/tiktokState'
import { tiktokWork } from './work/tiktokWork'

type Answer = 'replace' | 'keepBoth'

interface ReplaceQuestion {
  /** The videos that an export would replace. */
  waiting: WaitingVideo[]
  /** Null where nothing is to be exported. */
  answer(answer: Answer | null): void
}

/** Two exports may have to ask at the same time. */
const questions = createAtom<readonly ReplaceQuestion[]>([])

/** What the user is asked at this moment. */
export const replaceQuestion = createAtom(() => questions.get()[0] ?? null)

/** Nobody is there any more to answer. */
export function dropQuestions(): void {
  for (const question of questions.get()) question.answer(null)
}

/** What an export does with the files that it made before. */
export interface FilesToReplace {
  /** It stays as it is, so the new one needs another name. */
  isKept(path: string): boolean
  /** There is something new in place of these. Until then, TikTok doesn't get them. */
  release(paths: string[]): void
  /** Beside what is released, only these files were made. What still waits for a new one is not posted as it was. */
  end(made?: string[]): void
}

/**
 * Whoever exports asks here first, with all files or folders that would be replaced. Where videos among them wait for
 * TikTok, the user decides once for all of them. Null where they cancel.
 */
export async function askBeforeReplacing(
  projectDir: string,
  paths: string[],
): Promise<FilesToReplace | null> {
  const waiting = await listWaitingAt(paths)
  const isPosting = postedNow(projectDir, await listSentElsewhere(projectDir, waiting))
  const inTime = waiting.filter(({ path }) => !isPosting(path))
  const answer = inTime.length > 0 ? await ask(inTime) : 'replace'
  if (!answer) return null
  if (answer === 'replace') {
    const sent = await listSentElsewhere(projectDir, waiting)
    return replaceFiles(projectDir, paths, inTime, sent)
  }
  const kept = paths.filter((path) => waiting.some((video) => isReplacedBy(path, video.path)))
  const others = replaceFiles(
    projectDir,
    paths.filter((path) => !kept.includes(path)),
  )
  return { ...others, isKept: (path) => kept.includes(path) || others.isKept(path) }
}

/**
 * For files of which the user has said already that they are to be replaced: of these videos, when they were asked.
 * `sent` are those of other projects that are too late for it.
 */
export function replaceFiles(
  projectDir: string,
  paths: string[],
  asked: WaitingVideo[] = [],
  sent: WaitingVideo[] = [],
): FilesToReplace {
  const isPosting = postedNow(projectDir, sent, asked)
  const kept = paths.filter(isPosting)
  const held = paths.filter((path) => !kept.includes(path))
  heldFiles.set((all) => [...all, ...held])
  /** What waits in another project learns of it when that opens. */
  function note(paths: string[], isHeld: boolean) {
    const videos = asked.filter(
      ({ path, isDraft }) => !isDraft && paths.some((other) => isReplacedBy(other, path)),
    )
    if (videos.length > 0) inBackground(invokeTiktokHeldNote(videos, isHeld))
  }
  note(held, true)
  if (kept.length > 0) {
    const text = i18n.t('exportWorkflow.replace.tooLate', { name: kept.map(baseName).join(', ') })
    toast.info(text, { duration: Infinity, closeButton: true }) // both may come to TikTok
  }
  let missing = held
  const replaced: string[] = []
  function letGo(paths: string[]) {
    missing = missing.filter((path) => !paths.includes(path))
    heldFiles.set((all) => all.filter((path) => !paths.includes(path)))
  }
  return {
    isKept: (path) => kept.includes(path),
    release(paths) {
      letGo(paths)
      note(paths, false)
      replaced.push(...held.filter((path) => paths.includes(path)))
    },
    end(made = []) {
      workIn(projectDir, tiktokWork)?.actions.takeBackOld(missing, made)
      letGo(missing)
      note(made, false)
      inBackground(tellEarlier([...replaced, ...made]))
    },
  }
}

const rowsOf = (projectDir: string) => workIn(projectDir, tiktokWork)?.state.get().rows ?? []

/** What TikTok is getting, or has got, from another project. A post goes on when that is closed, and only the host knows. */
async function listSentElsewhere(projectDir: string, waiting: WaitingVideo[]) {
  const own = rowsOf(projectDir)
  const others = waiting.filter(({ id }) => own.every((row) => row.id !== id))
  if (others.length === 0) return []
  try {
    const { active, ledger } = await invokeTiktokUploadJobStates()
    return others.filter(
      ({ id }) =>
        active.includes(id) || ['post_clicked', 'completed'].includes(ledger[id]?.phase ?? ''),
    )
  } catch (error) {
    logError(`[tiktok:replace] ${describeError(error)}`)
    return []
  }
}

/** Tells whether a file, or one of a folder, was `sent`, or is just being posted, or was since that was `awaited`. */
function postedNow(projectDir: string, sent: WaitingVideo[], awaited: WaitingVideo[] = []) {
  const rows = rowsOf(projectDir)
  const isNewlyPosted = (row: UploadRow) =>
    outcomeOf(row) === 'posted' && awaited.some(({ id, isDraft }) => id === row.id && !isDraft)
  const posted = [
    ...rows.filter((row) => isUnderWay(row) || isNewlyPosted(row)).map((row) => row.videoPath),
    ...sent.map(({ path }) => path),
  ]
  return (path: string) => posted.some((file) => isReplacedBy(path, file))
}

const ask = (waiting: WaitingVideo[]) =>
  new Promise<Answer | null>((resolve) => {
    const question: ReplaceQuestion = {
      waiting,
      answer(answer) {
        questions.set((all) => all.filter((other) => other !== question))
        resolve(answer)
      },
    }
    questions.set((all) => [...all, question])
  })
