import { Context, Effect, Layer } from 'effect'

function makeTaskState() {
  const handles = new Map<string, AbortController>()
  const active = new Set<string>()
  /** For each child task, how it leaves its parent. */
  const detach = new Map<string, () => void>()

  function registerTask(id: string) {
    const handle = new AbortController()
    handles.set(id, handle)
    active.add(id)
    return handle
  }

  return {
    registerTask,
    /** The handle that stands under the id already, or a new one. */
    ensureTask: (id: string) => handles.get(id) ?? registerTask(id),
    /** False when there is nothing to cancel; a task that starts later is not affected. */
    cancelTask(id: string) {
      handles.get(id)?.abort()
      return handles.has(id)
    },
    cancelAll() {
      for (const handle of handles.values()) handle.abort()
    },
    deregisterTask(id: string) {
      handles.delete(id)
      active.delete(id)
      detach.get(id)?.()
      detach.delete(id)
    },
    getSignal: (id: string) => handles.get(id)?.signal,
    /** A task that is cancelled with its parent and doesn't count as active itself. */
    createChildController(parentId: string, id: string) {
      const handle = new AbortController()
      handles.set(id, handle)
      const parent = handles.get(parentId)?.signal
      const abort = () => handle.abort()
      if (parent?.aborted) abort()
      parent?.addEventListener('abort', abort, { once: true })
      detach.set(id, () => parent?.removeEventListener('abort', abort))
      return handle
    },
    hasActiveTasks: () => active.size > 0,
  }
}

/** The running tasks, each with the handle that cancels it. */
export class TaskState extends Context.Service<TaskState, ReturnType<typeof makeTaskState>>()(
  'desktop/TaskState',
) {
  static layer = Layer.sync(TaskState, makeTaskState)
}

/** Registers a task for as long as its work takes, which may watch the signal for a cancellation. */
export const asTask = <A, E, R>(
  id: string,
  work: (cancelled: AbortSignal) => Effect.Effect<A, E, R>,
) =>
  TaskState.use((tasks) =>
    Effect.acquireUseRelease(
      Effect.sync(() => tasks.registerTask(id)),
      ({ signal }) => work(signal),
      () => Effect.sync(() => tasks.deregisterTask(id)),
    ),
  )

/** Does a part of a task's work under an id of its own; it is cancelled with the whole. */
export const asChildTask = <A, E, R>(parentId: string, id: string, work: Effect.Effect<A, E, R>) =>
  TaskState.use((tasks) =>
    Effect.acquireUseRelease(
      Effect.sync(() => tasks.createChildController(parentId, id)),
      () => work,
      () => Effect.sync(() => tasks.deregisterTask(id)),
    ),
  )
