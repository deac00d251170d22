/*
 * Serves the files under `resources` on a free port of this computer and notes each requested
 * path, so a test can tell what was fetched and how often.
 */
import { once } from 'node:events'
import { readFile } from 'node:fs/promises'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'
import { onTestFinished } from 'vitest'
import { rootDir } from './application'

/** Where a test fetches models from. Those that are `altered` come so once. */
export async function startReleaseHost(altered: string[] = []) {
  const requests: string[] = []
  const wrong = new Set(altered)
  const server = createServer(async ({ url = '' }, response) => {
    requests.push(url)
    const file = await readFile(join(rootDir, 'resources', url))
    // `delete` answers true only the first time, so an altered file comes backwards once and whole
    // when it is asked for again.
    response.end(wrong.delete(url) ? file.reverse() : file)
  })
  onTestFinished(() => void server.close())
  await once(server.listen(0, '127.0.0.1'), 'listening')
  const { port } = server.address() as AddressInfo
  return { address: `http://127.0.0.1:${port}`, requests }
}
