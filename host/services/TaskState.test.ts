import { Effect } from 'effect'
import { expect, test } from 'vitest'
import { TaskState } from './TaskState'

const taskState = () => Effect.runSync(Effect.provide(TaskState, TaskState.layer))

test('a parent takes its children along, whenever they come, and only it counts as active', () => {
  const tasks = taskState()
  tasks.registerTask('batch')
  const early = tasks.createChildController('batch', 'batch-1')
  const left = tasks.createChildController('batch', 'batch-2')
  tasks.deregisterTask('batch-2')

  expect(tasks.cancelTask('batch')).toBe(true)
  const late = tasks.createChildController('batch', 'batch-3')
  expect([early, left, late].map((handle) => handle.signal.aborted)).toEqual([true, false, true])

  tasks.deregisterTask('batch')
  expect(tasks.hasActiveTasks()).toBe(false)
})

test('cancelling what has not started leaves no trace', () => {
  const tasks = taskState()
  expect(tasks.cancelTask('later')).toBe(false)
  expect(tasks.ensureTask('later').signal.aborted).toBe(false)
  expect(tasks.hasActiveTasks()).toBe(true)
})
