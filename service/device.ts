/*
 * Lets a computer be signed in by a user who is signed in elsewhere, with two apps over the same
 * DeviceLogins. The waiting computer starts a login, then polls `/check` or listens on `/ws` with
 * its code. The user trades the short user code for that code at `/claim`, then authorizes or
 * denies with it. The socket only tells how the login was answered; the token itself comes from
 * `/check`.
 */
import { Hono } from 'hono'
import type { UpgradeWebSocket } from 'hono/ws'
import { z } from 'zod'
import type { LinkedDeviceClaim } from '../common/account'
import { text } from '../common/checks'
import type { DeviceCode, DeviceMessage } from '../common/online'
import { bodyOf, smallBody } from './body'
import type { DeviceLogins } from './deviceLogins'
import type { SignedIn } from './session'

const LONGEST_NAME = 200

const withCode = z.object({ code: text })

/** What a computer asks that wants to be signed in. */
export function waitingDevice(logins: DeviceLogins, upgradeWebSocket?: UpgradeWebSocket) {
  const app = new Hono()
    .post('/initiate', smallBody, async (c) => {
      const { deviceName } = await bodyOf(c, z.object({ deviceName: text.optional() }))
      // A name that is missing or blank becomes null. The form token that `start` also returns is
      // not passed on below.
      const { code, userCode, pageId } = logins.start(
        deviceName?.trim().slice(0, LONGEST_NAME) || null,
      )
      const { origin } = new URL(c.req.url)
      return c.json<DeviceCode>({
        code,
        userCode,
        verificationUrl: `${origin}/sign-in/${pageId}`,
        manualUrl: `${origin}/device`,
      })
    })
    .get('/check', (c) => {
      // Not found also stands for a login that expired, was denied or cancelled, or whose token
      // was first given out over 30 seconds ago.
      const result = logins.check(c.req.query('code') ?? '')
      return result ? c.json(result) : c.notFound()
    })
    .post('/cancel', smallBody, async (c) => {
      // The status isn't checked, because cancelling an authorized login must also end its
      // session.
      const login = logins.find('code', (await bodyOf(c, withCode)).code)
      if (!login) return c.notFound()
      logins.cancel(login)
      return c.json({})
    })

  if (!upgradeWebSocket) return app
  return app.get(
    '/ws',
    async (c, next) => (logins.find('code', c.req.query('code') ?? '') ? next() : c.notFound()),
    upgradeWebSocket((c) => {
      // Does nothing until the socket opens, so that closing can call it in any case.
      let stop = () => {}
      return {
        onOpen(_, socket) {
          const tell = (message: DeviceMessage) => socket.send(JSON.stringify(message))
          // If the answer came before the socket opened, `tell` is called at once.
          stop = logins.onAnswer(c.req.query('code') ?? '', tell)
        },
        onMessage({ data }, socket) {
          if (data === 'ping') socket.send('pong')
        },
        onClose: () => stop(),
      }
    }),
  )
}

/** What a signed-in user answers to another computer that shows its code. */
export const linkDevice = (logins: DeviceLogins) =>
  new Hono<SignedIn>()
    .post('/claim', async (c) => {
      const { userCode } = await bodyOf(c, z.object({ userCode: text }))
      const login = logins.find('userCode', userCode)
      // Tells a code that was already approved from one that is unknown, expired, denied or
      // cancelled, which gets 404.
      if (login?.status === 'authorized') return c.body(null, 409)
      if (login?.status !== 'pending') return c.notFound()
      return c.json<LinkedDeviceClaim>({ code: login.code, deviceName: login.deviceName })
    })
    .post('/authorize', async (c) => {
      const login = logins.find('code', (await bodyOf(c, withCode)).code)
      if (login?.status !== 'pending') return c.notFound()
      // The user comes from the session, which must be set before these routes run, and not from
      // the body.
      logins.authorize(login, c.var.session.userId)
      return c.json({})
    })
    .post('/deny', async (c) => {
      const login = logins.find('code', (await bodyOf(c, withCode)).code)
      if (login?.status !== 'pending') return c.notFound()
      logins.deny(login)
      return c.json({})
    })
