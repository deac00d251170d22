/*
 * Checks how the list of projects and the one open project act on each other, with the real
 * machines and a stubbed host. A test sets the host's replies in `answers`, sends events to a
 * running actor and waits for the list or for a project. Areas are played by `makeWork`, whose
 * phase decides when a project is at rest. Starting another actor stands for a reload of the page.
 */
import { createAtom } from '@xstate/store-react'
import { beforeEach, expect, test, vi } from 'vitest'
import { createActor, type SnapshotFrom, waitFor } from 'xstate'
import type { ProjectMeta } from '../../common/projects'
import { projectsMachine } from './projectsMachine'
import type { ProjectWork } from './work'

type State = SnapshotFrom<typeof projectsMachine>

const [clips, titles] = ['clips', 'titles'].map(
  (id): ProjectMeta => ({ id, name: `${id} today`, createdAt: 0, updatedAt: 0 }),
) as [ProjectMeta, ProjectMeta]

/** What the host answers; a function that throws makes the request fail. */
let answers: Record<string, () => unknown>
beforeEach(() => {
  // `fs.exists` below denies every folder, so opening a project rewrites old paths in whatever is
  // stored. One left by an earlier test would reload the page instead of opening the project.
  localStorage.clear()
  for (const level of ['info', 'error'] as const) vi.spyOn(console, level).mockReturnValue()
  answers = {
    list_projects: () => [clips, titles],
    get_project_dir: () => '/projects/clips',
  }
  vi.stubGlobal('api', {
    // Being async, this turns an answer that throws into a rejected promise. A channel without an
    // answer gives undefined.
    invoke: async (channel: string) => answers[channel]?.(),
    on: () => () => {},
    path: { sep: '/', join: (...parts: string[]) => parts.join('/') },
    fs: { exists: async () => false },
  })
})

/** Work whose phase the test sets. */
function makeWork() {
  // Every `start` hands out this same atom and the same `stop`, so a test can turn the phase and
  // count the stops whichever actor has taken up the work.
  const phase = createAtom<'busy' | 'settling' | 'idle'>('idle')
  const stop = vi.fn()
  const work = { start: async () => ({ phase, stop }), lossKey: 'leaveGuard.message' } as const
  return { work, stop, turn: phase.set }
}

const open = ({ id, name }: ProjectMeta) =>
  ({ type: 'OPEN_PROJECT', projectId: id, projectName: name }) as const
/**
 * True as soon as the project is active, though its own machine may still be loading;
 * `openAndReady` waits for that as well.
 */
const isOpen = (project: ProjectMeta) => (state: State) =>
  state.context.activeProjectId === project.id
const isListKnown = (state: State) => state.matches({ list: 'known' })

async function ready(works: ProjectWork[] = []) {
  const projects = createActor(projectsMachine, { input: { works } }).start()
  // The machine creates, renames and deletes only from `known`, and drops such events while the
  // list loads.
  await waitFor(projects, isListKnown)
  return projects
}

async function openAndReady(projects: Awaited<ReturnType<typeof ready>>, project: ProjectMeta) {
  projects.send(open(project))
  const { context } = await waitFor(projects, isOpen(project))
  await expect.poll(() => context.activeProjectRef?.getSnapshot().value).toBe('ready')
}

test('one project is open at a time, and the last wish counts', async () => {
  const projects = await ready()
  projects.send(open(clips))
  const first = (await waitFor(projects, isOpen(clips))).context.activeProjectRef
  // Asking for the open project again, or for one that the list lacks, clears the request and
  // keeps the same actor.
  projects.send(open(clips))
  projects.send(open({ ...clips, id: 'gone' }))
  expect(projects.getSnapshot().context.activeProjectRef).toBe(first)

  // Leaving `project` stops the first actor but keeps the request, which `none` then finds still
  // pending and opens.
  projects.send(open(titles))
  const { context } = await waitFor(projects, isOpen(titles))
  expect(first?.getSnapshot().status).toBe('stopped')
  expect(context.activeProjectRef?.getSnapshot().context.projectName).toBe('titles today')
})

test('a new project opens as soon as the list has it, and a refused one is reported', async () => {
  const projects = await ready()
  const failures: unknown[] = []
  projects.on('projectActionFailed', (failure) => failures.push(failure))
  const refusal = new Error('Folder already exists')
  answers.create_project = () => {
    throw refusal
  }
  projects.send({ type: 'CREATE_PROJECT', name: 'new', parentPath: '/' })
  // The send has already moved the list to `creating`, so this waits for the refusal and the
  // loading after it, and isn't met by the earlier `known`.
  await waitFor(projects, isListKnown)
  expect(failures).toEqual([{ type: 'projectActionFailed', error: refusal }])

  const created = { ...clips, id: 'new' }
  answers.create_project = () => created
  // The list must have the new project by the time it is loaded again, for a request that a known
  // list can't meet is dropped.
  answers.list_projects = () => [clips, created]
  projects.send({ type: 'CREATE_PROJECT', name: 'new', parentPath: '/' })
  await waitFor(projects, isOpen(created))
})

test('a project that the user has left again while the list loaded stays closed', async () => {
  const projects = await ready()
  projects.send({ type: 'REFRESH_PROJECTS' })
  // While the list loads, the request only waits. Leaving clears it, so there is nothing to open
  // when the list arrives.
  projects.send(open(clips))
  projects.send({ type: 'LEAVE_PROJECT' })
  await waitFor(projects, isListKnown)
  expect(projects.getSnapshot().context.activeProjectId).toBeNull()
})

test('work goes on while its project is left, and the project closes when all is done', async () => {
  const { work, turn, stop } = makeWork()
  const projects = await ready([work])
  const activeId = () => projects.getSnapshot().context.activeProjectId
  await openAndReady(projects, clips)
  turn('busy')
  projects.send({ type: 'LEAVE_PROJECT' })
  projects.send({ type: 'ENTER_PROJECT' })
  turn('idle') // the user is back, so it stays open
  expect(activeId()).toBe('clips')

  turn('busy')
  projects.send({ type: 'LEAVE_PROJECT' })
  projects.send({ type: 'RENAME_PROJECT', projectId: 'titles', newName: 'Titles' })
  await waitFor(projects, isListKnown)
  // The open project sees this event too, but its guard lets only its own id close it.
  projects.send({ type: 'DELETE_PROJECT', projectId: 'titles', deleteFiles: false })
  await waitFor(projects, isListKnown)
  // `settling` is not yet rest, so the project stays open and its work isn't stopped before
  // `idle`.
  turn('settling')
  expect([activeId(), stop.mock.calls.length]).toEqual(['clips', 0])
  turn('idle')
  expect([activeId(), stop.mock.calls.length]).toEqual([null, 1])
})

test('a project that was left at work goes on after a reload of the page, but only once', async () => {
  const { work, turn } = makeWork()
  const projects = await ready([work])
  await openAndReady(projects, clips)
  turn('busy')
  projects.send({ type: 'LEAVE_PROJECT' })
  // The step that makes the list known also opens a pending project, so the id can be read at
  // once.
  const reload = async () => (await ready([work])).getSnapshot().context.activeProjectId
  // The first new actor reads the note of the left project and removes it as it starts, so the
  // second finds none.
  expect([await reload(), await reload()]).toEqual(['clips', null])
})

test('a project that is deleted stops working before its files go', async () => {
  const { work, turn, stop } = makeWork()
  const projects = await ready([work])
  await openAndReady(projects, clips)
  turn('busy')
  answers.delete_project = () => expect(stop).toHaveBeenCalledOnce()
  // The list and the open project take this event in the same step. Exits run before entries, so
  // the project's actor is stopped before `deleting` asks the host.
  projects.send({ type: 'DELETE_PROJECT', projectId: 'clips', deleteFiles: true })
  await waitFor(projects, isListKnown)
  expect(projects.getSnapshot().context.activeProjectId).toBeNull()
})

test('when one area can not begin, none is left working, and the project can be tried again', async () => {
  const { work, stop } = makeWork()
  // Only the first call fails; later ones use the real `start`, which lets the second try succeed.
  const start = vi.fn(work.start).mockRejectedValueOnce(new Error('The drive is gone.'))
  const projects = await ready([work, { ...work, start }])
  projects.send(open(clips))
  const { context } = await waitFor(projects, isOpen(clips))
  await expect.poll(() => context.activeProjectRef?.getSnapshot().value).toBe('error')
  // Both areas share this `stop`, so one call means that just the area that had begun was stopped.
  expect(stop).toHaveBeenCalledOnce()
  // The failed project is still the active one, and asking for it again would only clear the
  // request. Closing it first makes room for a new actor.
  projects.send({ type: 'CLOSE_PROJECT' })
  await openAndReady(projects, clips)
})

test('projects that change while they load are loaded again', async () => {
  const lists: ((projects: ProjectMeta[]) => void)[] = []
  // Each request stays open until the test resolves it, so that two can be under way at once.
  answers.list_projects = () => new Promise((resolve) => lists.push(resolve))
  const projects = createActor(projectsMachine, { input: { works: [] } }).start()
  projects.send({ type: 'REFRESH_PROJECTS' })
  await expect.poll(() => lists.length).toBe(2)
  // This answers the request that the refresh has replaced. Were it taken, the list would be known
  // too early, and empty.
  lists[0]?.([])
  lists[1]?.([clips])
  const { context } = await waitFor(projects, isListKnown)
  expect(context.projectList).toEqual([clips])
})
