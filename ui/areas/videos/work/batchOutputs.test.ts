import { expect, test, vi } from 'vitest'
import { collectOutputs, loadBatchOutputs } from './batchOutputs'

test('lists the finished videos in order, also those whose size nobody knows', async () => {
  const stat = async (path: string) => {
    if (path.endsWith('1.mp4')) throw new Error('no such file')
    return { size: 1_048_576, mtime: 0, isDirectory: false }
  }
  vi.stubGlobal('api', { fs: { stat } })
  const result = (output_path: string, success = true) => ({
    task_id: output_path,
    output_path,
    success,
    error: null,
  })

  const outputs = await collectOutputs([
    result('/v/1.mp4'),
    result('/v/2.mp4', false),
    result('/v/3.mp4'),
  ])

  expect(outputs.map(({ name, sizeLabel }) => [name, sizeLabel])).toEqual([
    ['1.mp4', 'unknown'],
    ['3.mp4', '1,00 MB'],
  ])
})

test('the last videos are found where the project is now, and nowhere else', async () => {
  const paths = ['C:\\shop\\videos\\1.mp4', '/own/film.mp4', '/own/..']
  const stored = paths.map((path) => ({ id: path, name: '1.mp4', sizeLabel: '', path }))
  const there = ['/shop/videos/1.mp4', '/own/film.mp4', '/shop']
  vi.stubGlobal('api', {
    invoke: async () => JSON.stringify(stored),
    fs: { exists: async (path: string) => there.includes(path) },
    path: { join: (...parts: string[]) => parts.join('/') },
  })
  expect((await loadBatchOutputs('/shop')).map(({ path }) => path)).toEqual(['/shop/videos/1.mp4'])
})
