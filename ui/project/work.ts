import { type Atom, createAtom, type ReadonlyAtom, useAtom } from '@xstate/store-react'
import type { ParseKeys } from 'i18next'
import { useEffect, useState } from 'react'
import { UnreadableDraft } from './projectDraft'

/** A project whose folder is in reach. */
export interface OpenProject {
  id: string
  dir: string
}

/** What an area does in an open project, whatever screen the user is on. */
export interface ProjectWork<Work extends RunningWork = RunningWork> {
  /** The project opens when all areas have begun. */
  start(project: OpenProject): Promise<Work>
  /** Says what the user loses when it is stopped while it is busy. */
  lossKey: ParseKeys
}

export interface RunningWork {
  phase: ReadonlyAtom<Phase>
  /** How its last job has ended, until the user has seen it. As long as that, the project stays open. */
  news?: Atom<News | null>
  /** Says what it goes on with by itself when the project is opened after the next start. */
  goesOnKey?: ReadonlyAtom<ParseKeys | null>
  stop(): void
}

/**
 * `busy`: its end would cost the user something. `awaiting`: it makes something for them that would go on without
 * it. `settling`: it only puts things in order, or waits to tell the user how it went.
 */
export type Phase = 'busy' | 'awaiting' | 'settling' | 'idle'

/** The frame tells it once, on whatever screen the user is. */
export interface News {
  /** Absent where the area tells it itself. */
  text?: string
  hasFailed?: boolean
}

/** The work of all areas in one project. */
export interface ProjectAtWork {
  project: OpenProject
  /** What an area does, or the draft without which it doesn't begin. */
  begun: Atom<ReadonlyMap<ProjectWork, RunningWork | UnreadableDraft>>
}

const isRunning = (begun?: RunningWork | UnreadableDraft): begun is RunningWork =>
  begun !== undefined && !(begun instanceof UnreadableDraft)

const runningIn = (own: ProjectAtWork | null): RunningWork[] =>
  [...(own?.begun.get().values() ?? [])].filter(isRunning)

/** Of the project that is open; one is at a time. */
const atWork = createAtom<ProjectAtWork | null>(null)
const begunNow = createAtom(() => atWork.get()?.begun.get())

/** An area whose draft can't be read keeps no other from beginning. Whatever else fails ends all. */
export async function startWork(
  works: readonly ProjectWork[],
  project: OpenProject,
): Promise<ProjectAtWork> {
  const own: ProjectAtWork = { project, begun: createAtom(new Map()) }
  const begun = await Promise.allSettled(works.map((work) => begin(own, work)))
  const failed = begun.find(({ status }) => status === 'rejected')
  if (failed) {
    stopWork(own)
    throw (failed as PromiseRejectedResult).reason
  }
  return own
}

async function begin({ project, begun }: ProjectAtWork, work: ProjectWork) {
  const running = await work.start(project).catch((error) => {
    if (error instanceof UnreadableDraft) return error
    throw error
  })
  begun.set((all) => new Map(all).set(work, running))
}

/** Tries once more in the open project, where the area's draft could not be read. */
export async function beginAgain(work: ProjectWork): Promise<void> {
  const own = atWork.get()
  if (!own) return
  await begin(own, work)
  if (atWork.get() !== own) stopWork(own) // it was closed meanwhile
}

export function stopWork(own: ProjectAtWork): void {
  for (const work of runningIn(own)) work.stop()
  own.begun.set(new Map())
}

/** Until the returned function is called, which stops it, this is the work of the open project. */
export function keepWorking(own: ProjectAtWork, onRest: () => void): () => void {
  atWork.set(own)
  const resting = createAtom(() => isResting(own)).subscribe((isIdle) => isIdle && onRest())
  return () => {
    resting.unsubscribe()
    stopWork(own)
    if (atWork.get() === own) atWork.set(null)
  }
}

const find = <Work extends RunningWork>(own: ProjectAtWork | null, work: ProjectWork<Work>) => {
  const begun = own?.begun.get().get(work)
  return isRunning(begun) ? (begun as Work) : null
}

/** The work of an area in this folder; null unless it is that of the open project. */
export function workIn<Work extends RunningWork>(
  projectDir: string,
  work: ProjectWork<Work>,
): Work | null {
  const own = atWork.get()
  return own?.project.dir === projectDir ? find(own, work) : null
}

/** For the tools of a project: what their area does there. It stays the same as long as their page. */
export function useWork<Work extends RunningWork>(work: ProjectWork<Work>): Work {
  const [running] = useState(() => find(atWork.get(), work))
  if (!running) throw new Error('This work is not running. Is it named in the area.ts?')
  return running
}

const NO_NEWS = createAtom<News | null>(null)
const RESTING = createAtom((): Phase => 'idle')

/**
 * The same for what comes long after the user has asked for it. Their project may be closed by then, which gives
 * null, or open once more.
 */
export function useLaterWork<Work extends RunningWork>(work: ProjectWork<Work>): () => Work | null {
  const [dir] = useState(() => atWork.get()?.project.dir ?? '')
  return () => workIn(dir, work)
}

/**
 * For the screen that shows how an area's last job went: whether that has ended since the user was here last,
 * or while they are here. From now on they know.
 */
export function useNews(work: ProjectWork): boolean {
  const { news = NO_NEWS } = useWork(work)
  const isNew = useAtom(news) !== null
  const [wasNew, setWasNew] = useState(isNew)
  if (isNew && !wasNew) setWasNew(true)
  useEffect(() => {
    // A project that was left closes when there is no news, and its page, around this screen, is yet to say
    // that the user is back.
    if (isNew) queueMicrotask(() => news.set(null))
  }, [isNew, news])
  return wasNew
}

/** For the frame around all screens: what an area does in this project; null where that isn't open. */
export function useRunning(work: ProjectWork | null, projectId: string | null) {
  const begun = useAtom(begunNow, (all) => (work && all?.get(work)) ?? undefined)
  return isRunning(begun) && atWork.get()?.project.id === projectId ? begun : null
}

/** What it is at, and what the user is yet to hear of it. */
export const useProgress = ({ phase = RESTING, news = NO_NEWS }: Partial<RunningWork>) => ({
  phase: useAtom(phase),
  news: useAtom(news),
})

/** The draft without which an area doesn't begin in the open project; null when it works. */
export function useUnreadableDraft(work: ProjectWork | null): UnreadableDraft | null {
  const begun = useAtom(begunNow, (all) => work && all?.get(work))
  return begun instanceof UnreadableDraft ? begun : null
}

const isResting = (own: ProjectAtWork | null) =>
  runningIn(own).every(({ phase, news }) => phase.get() === 'idle' && !news?.get())

/** Whether the open project has nothing to do any more. */
export const isAtRest = (): boolean => isResting(atWork.get())

/** What the open project would go on with after the next start. */
export const resumptions = (): ParseKeys[] =>
  runningIn(atWork.get()).flatMap(({ goesOnKey }) => goesOnKey?.get() ?? [])

/** What the user would lose if the open project were closed now; empty when nothing. */
export const losses = (): ParseKeys[] =>
  [...(atWork.get()?.begun.get() ?? [])]
    .filter(([, begun]) => isRunning(begun) && begun.phase.get() === 'busy')
    .map(([{ lossKey }]) => lossKey)
