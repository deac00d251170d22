import { join } from 'node:path'
import { Effect } from 'effect'
import { expect, test } from 'vitest'
import { SttSession } from './SttSession'

test('without a model, the answer names it and its folder', async () => {
  const folders = { resourcesDir: '/shipped', assetsDir: '/downloaded' }
  const run = <A, E>(work: Effect.Effect<A, E, SttSession>) =>
    Effect.runPromise(Effect.provide(work, SttSession.layer(folders)))

  expect(await run(SttSession.useSync((stt) => stt.hasModel('en')))).toBe(false)
  await expect(run(SttSession.use((stt) => stt.analyze('a.wav', 'en')))).rejects.toMatchObject({
    name: 'OnnxError',
    message: `STT model (en) not found in ${join('/downloaded/stt-en')}, bundled resources, or dev fallback`,
  })
})
