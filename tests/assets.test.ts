import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import type { AssetProgress } from '../common/assets'
import { invoke, startApplication } from './support/application'

// Elsewhere the programs would have to be published too.
test.runIf(process.platform === 'linux' && process.arch === 'x64')(
  'the first start downloads what is missing, after a failure as well',
  async () => {
    const app = await startApplication()
    try {
      const { ready, missing } = await invoke(app.page, 'assets:check')
      expect([ready, missing.length]).toEqual([false, 5])

      await app.service.answerNext(
        '/models/stt-vi/v1/encoder.int8.onnx',
        () => new Response('not the encoder'),
      )
      await expect(invoke(app.page, 'assets:download')).rejects.toThrow(
        'Asset integrity check failed for stt/encoder.int8.onnx',
      )
      expect(await invoke(app.page, 'assets:check')).toEqual({
        ready: false,
        missing: missing.slice(1),
      })
      const spool = join(app.userData, 'telemetry-spool.json')
      await expect
        .poll(() => readFile(spool, 'utf8').catch(() => ''))
        .toContain('"file_index":2,"file_count":5,')

      const reports = await app.page.evaluate(async () => {
        const reports: AssetProgress[] = []
        api.on('assets:download_progress', (progress) => reports.push(progress))
        await api.invoke('assets:download')
        return reports
      })
      const verified = reports.filter(({ phase }) => phase === 'verify')
      expect(verified.map(({ file, index, count }) => [file, index, count])).toEqual(
        missing.slice(1).map((file, index) => [file, index + 1, 4]),
      )
      expect(await invoke(app.page, 'assets:check')).toEqual({ ready: true, missing: [] })
    } finally {
      await app.stop()
    }
  },
)
