/*
 * Checks with a real Node process that `runProgram` hands on output one piece at a time.
 */
import { setImmediate } from 'node:timers/promises'
import { Effect } from 'effect'
import { expect, test } from 'vitest'
import { runProgram } from './runProgram'

test('a program waits until its output is taken', async () => {
  let taken = 0
  let taking = 0
  let mostAtOnce = 0
  const onOutput = async (bytes: Buffer) => {
    mostAtOnce = Math.max(mostAtOnce, ++taking)
    // Gives a second piece the chance to arrive meanwhile, which `mostAtOnce` would show.
    await setImmediate()
    taking--
    taken += bytes.length
  }
  const write = 'process.stdout.write(Buffer.alloc(5e6))'
  await Effect.runPromise(runProgram(process.execPath, ['-e', write], { onOutput }))
  expect({ taken, mostAtOnce }).toEqual({ taken: 5e6, mostAtOnce: 1 })
})
