import { join } from 'node:path'
import { Effect, Fiber } from 'effect'
import { expect, test } from 'vitest'
import { asTask, TaskState } from './TaskState'

const run = <A, E>(work: Effect.Effect<A, E, TaskState>) =>
  Effect.runPromise(Effect.provide(work, TaskState.layer))

/** Works until it is cancelled, and then takes a moment to clear up. */
const endless = (id: string, outputs: string[], cleared: string[]) =>
  asTask(id, outputs, (task) =>
    task.untilCancelled(
      Effect.never.pipe(
        Effect.ensuring(
          Effect.delay(
            Effect.sync(() => cleared.push(id)),
            '20 millis',
          ),
        ),
      ),
    ),
  )

test('stopping the work in a folder waits until it is cleared up, and stops nothing else', () =>
  run(
    Effect.gen(function* () {
      const tasks = yield* TaskState
      const folder = join('/projects/a')
      const cleared: string[] = []
      const start = (id: string, ...outputs: string[]) =>
        Effect.forkChild(endless(id, outputs, cleared), { startImmediately: true })
      const inside = yield* start('inside', join(folder, 'videos/1.mp4'))
      yield* start('beside', join(`${folder} b`, 'videos/1.mp4'), join('/projects'))

      expect(tasks.isWorkingIn(folder)).toBe(true)
      yield* tasks.stopIn(folder)
      expect(cleared).toEqual(['inside'])
      expect(yield* Effect.flip(Fiber.join(inside))).toMatchObject({ _tag: 'CancelledError' })
      expect(tasks.isWorkingIn(folder)).toBe(false)
      expect(tasks.hasActiveTasks()).toBe(true)
    }),
  ))

test('cancelling what has not started leaves no trace', () =>
  run(
    Effect.gen(function* () {
      const tasks = yield* TaskState
      expect(tasks.cancelTask('later')).toBe(false)
      const later = asTask('later', [], (task) => task.untilCancelled(Effect.succeed('done')))
      expect(yield* later).toBe('done')
      expect(tasks.hasActiveTasks()).toBe(false)
    }),
  ))
