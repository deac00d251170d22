import { createAtom, type ReadonlyAtom } from '@xstate/store-react'
import type { ParseKeys } from 'i18next'
import { useState } from 'react'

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
  /**
   * `busy`: its end would cost the user something. `settling`: it only puts things in order, or waits
   * to tell the user how it went.
   */
  phase: ReadonlyAtom<'busy' | 'settling' | 'idle'>
  stop(): void
}

/** The work of all areas in one project. */
export interface ProjectAtWork {
  project: OpenProject
  running: ReadonlyMap<ProjectWork, RunningWork>
}

/** Of the project that is open; one is at a time. */
const atWork = createAtom<ProjectAtWork | null>(null)

/** Fails as a whole when one area can't begin. */
export async function startWork(
  works: readonly ProjectWork[],
  project: OpenProject,
): Promise<ProjectAtWork> {
  const running = new Map<ProjectWork, RunningWork>()
  const begun = works.map(async (work) => void running.set(work, await work.start(project)))
  const failed = (await Promise.allSettled(begun)).find(({ status }) => status === 'rejected')
  if (failed) {
    for (const work of running.values()) work.stop()
    throw (failed as PromiseRejectedResult).reason
  }
  return { project, running }
}

/** Until the returned function is called, which stops it, this is the work of the open project. */
export function keepWorking(own: ProjectAtWork, onRest: () => void): () => void {
  atWork.set(own)
  const works = [...own.running.values()]
  const subscriptions = works.map(({ phase }) =>
    phase.subscribe(() => {
      if (isAtRest()) onRest()
    }),
  )
  return () => {
    for (const subscription of subscriptions) subscription.unsubscribe()
    for (const work of works) work.stop()
    if (atWork.get() === own) atWork.set(null)
  }
}

const find = <Work extends RunningWork>(own: ProjectAtWork | null, work: ProjectWork<Work>) =>
  (own?.running.get(work) as Work | undefined) ?? null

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

/** Whether the open project has nothing to do any more. */
export const isAtRest = (): boolean =>
  [...(atWork.get()?.running.values() ?? [])].every((work) => work.phase.get() === 'idle')

/** What the user would lose if the open project were closed now; empty when nothing. */
export const losses = (): ParseKeys[] =>
  [...(atWork.get()?.running ?? [])]
    .filter(([, running]) => running.phase.get() === 'busy')
    .map(([{ lossKey }]) => lossKey)
