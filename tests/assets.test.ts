import { readFile, rm } from 'node:fs/promises'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import type { AssetProgress } from '../common/assets'
import { invoke, startApplication } from './support/application'

// Elsewhere the programs would have to be published too.
test.runIf(process.platform === 'linux' && process.arch === 'x64')(
  'the start downloads what is missing, after a failure as well',
  async () => {
    const app = await startApplication()
    const sees = (title: string) => app.page.waitForSelector(`h1::-p-text(${title})`)
    try {
      await sees('Chào mừng')
      expect(await invoke(app.page, 'assets:check')).toEqual({ ready: true, missing: [] })

      await rm(join(app.userData, 'assets'), { recursive: true })
      const { missing } = await invoke(app.page, 'assets:check')
      expect(missing).toHaveLength(5)
      await app.service.answerNext(
        '/models/stt-vi/v1/encoder.int8.onnx',
        () => new Response('not the encoder'),
      )
      await app.page.reload()
      await sees('Lỗi tải tài nguyên')
      expect(await invoke(app.page, 'assets:check')).toEqual({
        ready: false,
        missing: missing.slice(1),
      })
      const spool = join(app.userData, 'telemetry-spool.json')
      await expect
        .poll(() => readFile(spool, 'utf8').catch(() => ''))
        .toContain('"file_index":2,"file_count":5,')

      const reports = await app.page.evaluateHandle(() => {
        const reports: AssetProgress[] = []
        api.on('assets:download_progress', (progress) => reports.push(progress))
        return reports
      })
      await app.page.locator('button::-p-text(Thử lại)').click()
      await sees('Chào mừng')
      const verified = (await reports.jsonValue()).filter(({ phase }) => phase === 'verify')
      expect(verified.map(({ file, index, count }) => [file, index, count])).toEqual(
        missing.slice(1).map((file, index) => [file, index + 1, 4]),
      )
    } finally {
      await app.stop()
    }
  },
)
