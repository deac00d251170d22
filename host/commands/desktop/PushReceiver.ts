import { WebSocket } from 'ws'
import { z } from 'zod'
import { record, text } from '../../../common/checks'
import type { PushConfig, PushHello } from '../../../common/notifications'
import { parseJsonOrNull } from '../../../common/parseJsonOrNull'
import { log } from '../../lib/log'

/** A message whose id alone can be relied on. */
export type IncomingPush = z.infer<typeof incoming>

interface Options {
  /** Of the service that sends the messages. */
  address: string
  config: PushConfig
  credentials: Pick<PushHello, 'secret'>
  persistentIds: string[]
  onMessage(message: IncomingPush): Promise<void>
}

const anything = record<Record<string, unknown>>().catch({})
const incoming = z.object({ persistentId: text, notification: anything, data: anything })

const MOST_REMEMBERED = 100
/** Ten times the longest message that the service sends. */
const LARGEST_MESSAGE_BYTES = 256 * 1024
const SHORTEST_WAIT_MS = 1000
const LONGEST_WAIT_MS = 60_000
const PING_EVERY_MS = 30_000

/** Receives what the push sender has for this device, each message once. */
export class PushReceiver {
  readonly #options: Options
  /** Of the last messages received, the oldest first. */
  persistentIds: string[]
  #socket: WebSocket | undefined
  #waitMs = SHORTEST_WAIT_MS
  #nextTry: NodeJS.Timeout | undefined
  #isDestroyed = false

  constructor(options: Options) {
    this.#options = options
    this.persistentIds = options.persistentIds
  }

  /** Answers the token of this device. A connection that breaks later is made again. */
  connect() {
    return new Promise<string>((resolve, reject) => {
      const { address, config, credentials } = this.#options
      const socket = new WebSocket(`${address.replace(/^http/, 'ws')}/server/push/ws`, {
        maxPayload: LARGEST_MESSAGE_BYTES,
        handshakeTimeout: PING_EVERY_MS,
      })
      this.#socket = socket
      let isConnected = false

      socket.on('open', () => {
        endWhenSilent(socket)
        const { projectId } = config
        const hello: PushHello = { projectId, ...credentials, received: this.persistentIds }
        socket.send(JSON.stringify(hello))
      })
      socket.on('message', (data) => {
        const message = parseJsonOrNull(data.toString())
        if (isConnected) return this.#receive(socket, message)
        const { data: accepted } = z.object({ token: text }).safeParse(message)
        if (!accepted) return socket.terminate()
        isConnected = true
        this.#waitMs = SHORTEST_WAIT_MS
        resolve(accepted.token)
      })
      socket.on('error', reject)
      socket.on('close', () => {
        if (isConnected) this.#connectLater()
        else reject(new Error('The push sender closed the connection.'))
      })
    })
  }

  destroy() {
    this.#isDestroyed = true
    clearTimeout(this.#nextTry)
    this.#socket?.terminate()
  }

  #connectLater() {
    if (this.#isDestroyed) return
    this.#nextTry = setTimeout(() => this.connect().catch(() => this.#connectLater()), this.#waitMs)
    this.#waitMs = Math.min(2 * this.#waitMs, LONGEST_WAIT_MS)
  }

  async #receive(socket: WebSocket, given: unknown) {
    const { data: message } = incoming.safeParse(given)
    if (!message) return log.warn('[push] a message without an id, ignored')
    const { persistentId } = message
    this.persistentIds = [...this.persistentIds, persistentId].slice(-MOST_REMEMBERED)
    await this.#options.onMessage(message)
    socket.send(JSON.stringify({ received: [persistentId] }))
  }
}

/** A connection that broke while the computer slept isn't reported as closed. */
function endWhenSilent(socket: WebSocket) {
  let isAlive = true
  socket.on('pong', () => {
    isAlive = true
  })
  const pings = setInterval(() => {
    if (!isAlive) return socket.terminate()
    isAlive = false
    socket.ping()
  }, PING_EVERY_MS)
  socket.on('close', () => clearInterval(pings))
}
