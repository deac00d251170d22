/*
 * Serves a small built page from a temporary folder over HTTP and compares the answer to each
 * address, its caching header included.
 */
import { mkdir, mkdtemp, rm, writeFile } from 'node:fs/promises'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { pageFiles } from './pageFiles'

test('every route is answered with the page, so that a reload stays where it was', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'page-'))
  await mkdir(join(folder, 'assets'))
  await writeFile(join(folder, 'index.html'), 'the page')
  await writeFile(join(folder, 'assets/main.js'), 'a script')
  // The files are there before `pageFiles` is called, because sirv lists the folder when it is
  // created.
  const server = createServer(pageFiles(folder)).listen(0, '127.0.0.1')
  await new Promise((resolve) => server.once('listening', resolve))
  const { port } = server.address() as AddressInfo
  // A text is the expected body, a number the expected status. `/projects/clip.mp4` looks like a
  // file but matches none, so it falls back to the page; a missing name under `/assets/` doesn't.
  const answers = {
    '/': 'the page',
    '/projects/p1/video-workflow': 'the page',
    '/projects/v1.2.mp4/video-workflow?a=1': 'the page',
    '/projects/clip.mp4': 'the page',
    '/assets/main.js': 'a script',
    '/assets/earlier.js': 404,
  }
  for (const [path, expected] of Object.entries(answers)) {
    const answer = await fetch(`http://127.0.0.1:${port}${path}`)
    expect(answer.ok ? await answer.text() : answer.status, path).toBe(expected)
    // Else the browser shows the page of an earlier build, or start, until it thinks it is old.
    expect(answer.headers.get('Cache-Control'), path).toBe(
      expected === 'the page' ? 'no-store' : null,
    )
  }
  server.close()
  await rm(folder, { recursive: true })
})
