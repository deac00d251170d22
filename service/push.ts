/*
 * Connects computers with the push sender in two steps. A device first opens the socket and says
 * hello with its secret, whose digest becomes its token; a signed-in page then registers that
 * token for its session. From then on messages flow through the socket, and the device confirms
 * what it received.
 */
import { Hono } from 'hono'
import type { UpgradeWebSocket } from 'hono/ws'
import { z } from 'zod'
import { text } from '../common/checks'
import type { PushConfig, PushHello } from '../common/notifications'
import { parseJsonOrNull } from '../common/parseJsonOrNull'
import { bodyOf } from './body'
import type { PushSender } from './pushSender'
import { digestOf, type SignedIn } from './session'

/** Receivers that were set up for the project of another service are refused. */
const PROJECT: PushConfig = {
  apiKey: 'this-computer',
  appId: 'quorvane-desktop',
  projectId: 'quorvane-this-computer',
  messagingSenderId: 'this-computer',
  vapidKey: 'this-computer',
}

const withToken = z.object({ token: text.min(1).max(200) })

/** Where a signed-in page registers its computer. */
export const pushDevices = (sender: PushSender) =>
  new Hono<SignedIn>()
    .get('/notifications/push-config', (c) => c.json(PROJECT))
    .post('/push/token', async (c) => {
      sender.register(c.var.session, (await bodyOf(c, withToken)).token)
      return c.json({})
    })
    .delete('/push/token', async (c) => {
      sender.unregister(c.var.session, (await bodyOf(c, withToken)).token)
      return c.json({})
    })

const received = z.array(text)
const hello = z.object({
  projectId: z.literal(PROJECT.projectId),
  secret: text.min(32),
  received,
}) satisfies z.ZodType<PushHello>
/**
 * Anything malformed counts as an empty list: it confirms nothing, and the socket stays open.
 */
const confirmation = z.object({ received }).catch({ received: [] })

const POLICY_VIOLATION = 1008

/** Where the computers themselves wait for messages. */
export function pushNetwork(sender: PushSender, upgradeWebSocket?: UpgradeWebSocket) {
  const app = new Hono()
  if (!upgradeWebSocket) return app
  return app.get(
    '/ws',
    upgradeWebSocket(() => {
      let token: string | undefined
      // Does nothing until a hello succeeds, so closing earlier is harmless.
      let leave = () => {}
      return {
        onMessage({ data }, socket) {
          const said = parseJsonOrNull(String(data))
          // Once the token is set, every further message is read as a confirmation, never as a
          // second hello.
          if (token) return sender.confirm(token, confirmation.parse(said).received)
          const { data: device } = hello.safeParse(said)
          if (!device) return socket.close(POLICY_VIOLATION)

          const tell = (message: object) => socket.send(JSON.stringify(message))
          token = digestOf(device.secret)
          tell({ token })
          // Must precede `connect`, which delivers all that still waits. With a and b waiting and
          // a already received, only b is sent.
          sender.confirm(token, device.received)
          leave = sender.connect(token, tell)
        },
        onClose: () => leave(),
      }
    }),
  )
}
