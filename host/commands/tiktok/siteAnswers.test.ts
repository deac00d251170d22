/*
 * Checks `siteAnswers` against real servers on this computer, and `isStandIn` on addresses alone.
 * The servers refuse, fail, stay silent or show a certificate for some name, and each test asks
 * whether that counts as the site being there.
 */
import { createServer as createSite, type RequestListener } from 'node:http'
import { createServer as createSecureSite } from 'node:https'
import { type AddressInfo, createServer, type Server } from 'node:net'
import { generate } from 'selfsigned'
import { expect, onTestFinished, test, vi } from 'vitest'
import { isStandIn, siteAnswers } from './siteAnswers'

async function portOf(server: Server) {
  // Port 0 lets the system pick a free one.
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  onTestFinished(() => void server.close())
  return (server.address() as AddressInfo).port
}

const showError: RequestListener = (_, answer) => answer.writeHead(403).end('Not for you.')

test('a site answers also with a refusal, and where only browsers know its name', async () => {
  const port = await portOf(createSite(showError))
  // No lookup of the name is needed, as `siteAnswers` sends whatever ends in `.localhost` to
  // 127.0.0.1. A 403 is below 500 and so counts as an answer.
  expect(await siteAnswers(`http://x.tiktok.localhost:${port}`)).toBe(true)
  expect(await siteAnswers('http://x.tiktok.localhost:1')).toBe(false)
})

test('a site that serves nobody is as good as away', async () => {
  const port = await portOf(createSite((_, answer) => answer.writeHead(503).end()))
  expect(await siteAnswers(`http://127.0.0.1:${port}`)).toBe(false)
})

test('a site that takes the question and says nothing is given up', async () => {
  const silence = new AbortController()
  // The time limit becomes a signal the test controls. It is aborted as soon as the server has
  // received the question, so nobody waits ten seconds.
  vi.spyOn(AbortSignal, 'timeout').mockReturnValueOnce(silence.signal)
  const port = await portOf(createServer((socket) => socket.once('data', () => silence.abort())))
  expect(await siteAnswers(`http://127.0.0.1:${port}`)).toBe(false)
})

test.each([
  ['site.localhost', true],
  ['sign-in.hotel', false],
])(
  'whether the site answers is told by its name, not by who vouches for it: %s',
  async (name, isSite) => {
    // Type 2 is a DNS name among a certificate's alternative names.
    const names = [{ type: 2 as const, value: name }]
    const { private: key, cert } = await generate([{ name: 'commonName', value: name }], {
      extensions: [{ name: 'subjectAltName', altNames: names }],
    })
    const port = await portOf(createSecureSite({ key, cert }, showError))
    // The question is for `site.localhost` both times, so only the certificate that bears this
    // name passes, though both are self-signed.
    expect(await siteAnswers(`https://site.localhost:${port}`)).toBe(isSite)
  },
)

// Null stands for the real site. `nottiktok.com` ends in the same letters, but is compared as
// `.nottiktok.com`, which doesn't end in `.tiktok.com`.
test.each([
  [null, false],
  ['https://www.tiktok.com', false],
  ['https://tiktok.com/', false],
  ['http://x.tiktok.localhost:4000', true],
  ['https://nottiktok.com', true],
])('what stands in for TikTok: %s', (site, expected) => {
  expect(isStandIn(site)).toBe(expected)
})
