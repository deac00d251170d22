/*
 * Checks what the client passes to the host by replacing the global api with a stub that has just
 * the parts a test needs. This works after the import because the client looks up api at each
 * call, not when it is loaded.
 */
import { expect, test, vi } from 'vitest'
import {
  invokeCreateProject,
  invokeGenerateBatch,
  invokeListProjects,
  invokeShellOpenUrl,
  invokeShellOpenUrlInChrome,
  invokeSttDownloadModel,
} from './ipcClient'

test.each([
  ['no argument', () => invokeListProjects(), ['list_projects']],
  [
    'parameters as named fields',
    () => invokeCreateProject('Clips', '/videos'),
    ['create_project', { name: 'Clips', parentPath: '/videos' }],
  ],
  [
    'the options of a batch in the same record',
    () =>
      invokeGenerateBatch('b1', [], '/p', '/p/out', {
        keepAudio: true,
        voiceAudio: false,
        sourceVolume: 1,
        voiceVolume: 0.5,
      }),
    [
      'generate_batch',
      {
        batchId: 'b1',
        specs: [],
        projectDir: '/p',
        outputDir: '/p/out',
        keepAudio: true,
        voiceAudio: false,
        sourceVolume: 1,
        voiceVolume: 0.5,
      },
    ],
  ],
])('sends %s', async (_, call, sent) => {
  // The whole list of calls is compared, so an additional argument, such as an empty record for a
  // channel without parameters, would fail the test.
  const invoke = vi.fn(async () => {})
  vi.stubGlobal('api', { invoke })
  await call()
  expect(invoke.mock.calls).toEqual([sent])
})

// The language goes into the query, before the fragment. Port 99 begins like the service's port 9
// but is another address, so it stays as it is.
test.each([
  ['http://127.0.0.1:9/google/1', 'http://127.0.0.1:9/google/1?language=vi'],
  ['http://127.0.0.1:9/terms?a=1#b', 'http://127.0.0.1:9/terms?a=1&language=vi#b'],
  ['http://127.0.0.1:99/', 'http://127.0.0.1:99/'],
  ['https://shop.example.com/?a=1', 'https://shop.example.com/?a=1'],
])('a page of the service is asked for the language of this one: %s', async (address, opened) => {
  const shell = { openUrl: vi.fn(), openUrlInChrome: vi.fn() }
  vi.stubGlobal('api', { shell, serviceAddress: 'http://127.0.0.1:9' })
  document.documentElement.lang = 'vi'
  await invokeShellOpenUrl(address)
  await invokeShellOpenUrlInChrome(address)
  expect([shell.openUrl, shell.openUrlInChrome].map(({ mock }) => mock.calls)).toEqual([
    [[opened]],
    [[opened]],
  ])
})

test('a query may use an operation as it is', async () => {
  const invoke = vi.fn(async () => {})
  vi.stubGlobal('api', { invoke })
  // The type makes the compiler check that the operation fits where a context is passed in; the
  // call then shows that this context is not sent on.
  const queryFn: (context: object) => unknown = invokeListProjects
  await queryFn({ signal: null })
  expect(invoke.mock.calls).toEqual([['list_projects']])
})

test('reports the progress of a model download until it fails', async () => {
  const handlers = new Set<(payload: unknown) => void>()
  vi.stubGlobal('api', {
    on: (_: string, handler: (payload: unknown) => void) => {
      handlers.add(handler)
      return () => handlers.delete(handler)
    },
    invoke: async () => {
      // A count that comes as text becomes 0, a missing payload gives 0 for both fields, and the
      // last one passes unchanged.
      for (const payload of [{ received: '5', total: 100 }, null, { received: 7, total: 100 }]) {
        for (const handler of handlers) handler(payload)
      }
      throw new Error('disk full')
    },
  })
  const onProgress = vi.fn()

  await expect(invokeSttDownloadModel('vi', onProgress)).rejects.toThrow('disk full')

  expect(onProgress.mock.calls.flat()).toEqual([
    { received: 0, total: 100 },
    { received: 0, total: 0 },
    { received: 7, total: 100 },
  ])
  // The handler must be gone after a failed download too.
  expect(handlers.size).toBe(0)
})
