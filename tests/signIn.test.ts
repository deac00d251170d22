import { readdir, readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import type { DeviceCode } from '../common/online'
import { startApplication } from './support/application'

test('one press in the browser signs in, and the token is nowhere to be read', async () => {
  const app = await startApplication({ ownDesktop: true })
  try {
    // Without a display, the approval page opens in a window of the application's own browser.
    const waiting = await app.page.evaluateHandle(async () => {
      const service = `${api.serviceAddress}/server/device`
      const initiated = await fetch(`${service}/initiate`, { method: 'POST', body: '{}' })
      const { code, verificationUrl } = (await initiated.json()) as DeviceCode
      const socket = new WebSocket(`${service.replace('http', 'ws')}/ws?code=${code}`)
      const answer = new Promise<string>((resolve) => {
        socket.onmessage = ({ data }) => resolve(data)
      })
      await api.shell.openUrl(verificationUrl)
      return { code, answer }
    })
    const isApproval = (url: string) => url.includes('/sign-in/')
    const browser = app.page.browser()
    const target = await browser.waitForTarget((opened) => isApproval(opened.url()))
    const approval = await target.page()
    expect(await approval?.evaluate(() => 'api' in globalThis)).toBe(false)
    await approval?.locator('button[value=allow]').click()
    expect(await waiting.evaluate(({ answer }) => answer)).toBe('{"type":"authorized"}')

    const token = await waiting.evaluate(async ({ code }) => {
      const check = await fetch(`${api.serviceAddress}/server/device/check?code=${code}`)
      const { sessionToken } = await check.json()
      await api.secrets.save(sessionToken)
      return sessionToken as string
    })
    await app.quit()
    const entries = await readdir(app.userData, { recursive: true, withFileTypes: true })
    const files = entries.filter((entry) => entry.isFile())
    const holding = await Promise.all(
      files.map(async ({ parentPath, name }) => {
        const bytes = await readFile(join(parentPath, name)).catch(() => '')
        return bytes.includes(token) ? [name] : []
      }),
    )
    expect(files.map(({ name }) => name)).toContain('session-token.secret')
    expect(holding.flat()).toEqual([])
  } finally {
    await app.stop()
  }
})
