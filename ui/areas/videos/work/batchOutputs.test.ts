import { expect, test, vi } from 'vitest'
import { collectOutputs } from './batchOutputs'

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
