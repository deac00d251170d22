import { Context, Deferred, Effect, Layer } from 'effect'
import { CancelledError } from '../lib/errors'
import { isInside } from '../lib/files'
import { intoTaskResult, type TypedError } from '../lib/media/taskResult'
import { keepSources } from '../lib/media/wholeFile'

/** A folder on a drive that doesn't answer must not hold up what waits for the work in it. */
const LONGEST_END = '5 seconds'

function makeTask(id: string, outputs: string[]) {
  const cancellation = Deferred.makeUnsafe<never, CancelledError>()
  return {
    id,
    outputs,
    ended: Deferred.makeUnsafe<void>(),
    cancel: () => void Deferred.doneUnsafe(cancellation, Effect.fail(new CancelledError())),
    isCancelled: () => Deferred.isDoneUnsafe(cancellation),
    /** Fails with `CancelledError` once the task is cancelled, when the work has been cleared up. */
    untilCancelled: <A, E, R>(work: Effect.Effect<A, E, R>) =>
      Effect.raceFirst(Deferred.await(cancellation), work),
  }
}

export type Task = ReturnType<typeof makeTask>

function makeTaskState() {
  const running = new Set<Task>()
  const tasksIn = (folder: string) =>
    [...running].filter(({ outputs }) => outputs.some((path) => isInside(folder, path)))

  return {
    /** `outputs` are the files and folders that the task writes. */
    registerTask(id: string, outputs: string[]) {
      const task = makeTask(id, outputs)
      running.add(task)
      return task
    },
    deregisterTask(task: Task) {
      running.delete(task)
      Deferred.doneUnsafe(task.ended, Effect.void)
    },
    /** False when there is nothing to cancel; a task that starts later is not affected. */
    cancelTask(id: string) {
      const tasks = [...running].filter((task) => task.id === id)
      for (const task of tasks) task.cancel()
      return tasks.length > 0
    },
    cancelAll() {
      for (const task of running) task.cancel()
    },
    hasActiveTasks: () => running.size > 0,
    isWorkingIn: (folder: string) => tasksIn(folder).length > 0,
    /** Cancels all work on files of a folder, and waits until it has let go of them. */
    stopIn: (folder: string) =>
      Effect.suspend(() => {
        const tasks = tasksIn(folder)
        for (const task of tasks) task.cancel()
        return Effect.forEach(tasks, ({ ended }) => Deferred.await(ended), { discard: true })
      }).pipe(Effect.timeoutOption(LONGEST_END), Effect.asVoid),
  }
}

/** The running tasks, each with what cancels it. */
export class TaskState extends Context.Service<TaskState, ReturnType<typeof makeTaskState>>()(
  'desktop/TaskState',
) {
  static layer = Layer.sync(TaskState, makeTaskState)
}

/**
 * Registers a task for as long as its work takes. Cancelling it interrupts what the work runs
 * `untilCancelled`.
 */
export const asTask = <A, E, R>(
  id: string,
  outputs: string[],
  work: (task: Task) => Effect.Effect<A, E, R>,
) =>
  TaskState.use((tasks) =>
    Effect.acquireUseRelease(
      Effect.sync(() => tasks.registerTask(id, outputs)),
      work,
      (task) => Effect.sync(() => tasks.deregisterTask(task)),
    ),
  )

/** A task of the page that makes one file from others; the answer says how it ended. */
export const asFileTask = <A, E extends TypedError, R>(
  id: string,
  output: string,
  sources: string[],
  work: Effect.Effect<A, E, R>,
) =>
  asTask(id, [output], (task) =>
    task.untilCancelled(Effect.andThen(keepSources(output, sources), work)),
  ).pipe(
    Effect.exit,
    Effect.map((exit) => intoTaskResult(id, output, exit)),
  )
