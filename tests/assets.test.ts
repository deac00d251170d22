/*
 * Starts installed copies of the application from a temporary root and checks how a start deals
 * with its models. startInstalled lays out that root, passes the release address on through the
 * environment, and hands back the running application with a helper that waits for a heading. One
 * test has the models in place and no host to ask; the other begins without them, meets a failure
 * and tries again from the page.
 */
import { cp, mkdir, mkdtemp, readFile, symlink } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import type { AssetProgress } from '../common/assets'
import { freePort, invoke, rootDir, startApplication } from './support/application'
import { startReleaseHost } from './support/releaseHost'
import { removeFolder } from './support/removeFolder'

/** The application as it is installed, which looks for releases at an address of its own. */
async function startInstalled(releases: string, { models }: { models: boolean }) {
  vi.stubEnv('QUORVANE_RELEASES', releases)
  onTestFinished(() => void vi.unstubAllEnvs())
  const root = await mkdtemp(join(tmpdir(), 'quorvane-installed-'))
  onTestFinished(() => removeFolder(root))
  for (const folder of ['assets', 'dist']) {
    await symlink(join(rootDir, folder), join(root, folder), 'junction')
  }
  // A real folder, unlike the two links above, so that the models can be left out of it.
  await mkdir(join(root, 'resources'))
  const shipped = 'resources/models'
  if (models) await cp(join(rootDir, shipped), join(root, shipped), { recursive: true })
  const app = await startApplication({ root })
  onTestFinished(() => app.stop())
  const sees = (title: string) => app.page.waitForSelector(`h1::-p-text(${title})`)
  return { ...app, sees }
}

test('a copy that has its models starts though no release can be reached', async () => {
  const { page, sees } = await startInstalled(`http://127.0.0.1:${await freePort()}`, {
    models: true,
  })
  await sees('Chào mừng')
  expect(await invoke(page, 'assets:check')).toEqual({ ready: true, missing: [] })
})

// Elsewhere the programs would have to be published too.
test.runIf(process.platform === 'linux' && process.arch === 'x64')(
  'the start downloads what is missing, after a failure as well',
  async () => {
    const { address } = await startReleaseHost(['/models/stt-vi/v1/encoder.int8.onnx'])
    const app = await startInstalled(address, { models: false })
    const { page, sees } = app
    await sees('Lỗi tải tài nguyên')
    const { ready, missing } = await invoke(page, 'assets:check')
    expect(ready).toBe(false)
    expect(missing).toHaveLength(4)
    // Until the file exists, a failed read counts as empty text and the poll goes on.
    const spool = join(app.userData, 'telemetry-spool.json')
    await expect
      .poll(() => readFile(spool, 'utf8').catch(() => ''))
      .toContain('"file_index":2,"file_count":5,')

    // The array lives in the page, and its listener is there before the retry is pressed, so no
    // early report is lost. jsonValue copies it over at the end.
    const reports = await page.evaluateHandle(() => {
      const reports: AssetProgress[] = []
      api.on('assets:download_progress', (progress) => reports.push(progress))
      return reports
    })
    await page.locator('button::-p-text(Thử lại)').click()
    await sees('Chào mừng')
    const verified = (await reports.jsonValue()).filter(({ phase }) => phase === 'verify')
    // Reports count from 1, so the four missing files come as 1 to 4 of 4, in the order in which
    // the check named them.
    expect(verified.map(({ file, index, count }) => [file, index, count])).toEqual(
      missing.map((file, index) => [file, index + 1, 4]),
    )
  },
)
