import { access, constants, statfs } from 'node:fs/promises'
import { dirname } from 'node:path'
import { Effect } from 'effect'
import { SilentFolderError } from './errors'
import { exists, makeFolder } from './files'
import { log } from './log'
import { tryIo } from './tryIo'

/** A hard disk may take this long to wake up. */
const LONGEST_SILENCE_MS = 10_000

/** Whether each folder that was asked, and hasn't answered yet, is still in time to do so. */
const questions = new Map<string, Promise<boolean>>()

/**
 * A silent drive never gives back the thread that asks it, and all work on files shares a few
 * threads. So folders are asked from the top: the first that is silent speaks for all below it.
 */
async function answers(folder: string): Promise<boolean> {
  const parent = dirname(folder)
  if (parent !== folder && !(await answers(parent))) return false
  return questions.get(folder) ?? ask(folder)
}

function ask(folder: string) {
  const question = new Promise<boolean>((resolve) => {
    const silent = setTimeout(() => {
      log.warn('[files] no answer from', folder)
      resolve(false)
    }, LONGEST_SILENCE_MS)
    const answered = () => {
      clearTimeout(silent)
      questions.delete(folder)
      resolve(true)
    }
    statfs(folder).then(answered, answered) // that there is no such folder is an answer too
  })
  questions.set(folder, question)
  return question
}

/** Work in a folder may take as long as it needs, but only while the folder answers. */
export function whileAnswering<A, E, R>(folder: string, work: Effect.Effect<A, E, R>) {
  const answer = Effect.promise(() => answers(folder)).pipe(
    Effect.filterOrFail(
      (isAnswering) => isAnswering,
      () => new SilentFolderError({ folder }),
    ),
  )
  const silence = answer.pipe(Effect.delay(LONGEST_SILENCE_MS), Effect.forever)
  return Effect.andThen(answer, Effect.raceFirst(work, silence))
}

/** Work on files in a folder that the user chose. */
export const inFolder = <A>(folder: string, work: () => Promise<A>) =>
  whileAnswering(folder, tryIo(work))

/** False also on a drive that doesn't answer. */
export const isThere = (path: string) =>
  inFolder(dirname(path), () => exists(path)).pipe(Effect.orElseSucceed(() => false))

/**
 * Makes a folder for new files where the user has removed it. If it can't be written, FFmpeg would
 * seem to speak of the clip.
 */
export const readyFolder = (folder: string) =>
  inFolder(folder, async () => {
    await makeFolder(folder)
    await access(folder, constants.W_OK)
  })

/** Work on one file; what the system refuses is passed on as it is. */
export const atFile = <A>(path: string, work: () => Promise<A>) =>
  whileAnswering(dirname(path), Effect.promise(work))
