/**
 * What travels between two peers: a request with its number (0 when no reply is wanted), or the
 * reply to one.
 */
type Message =
  | { call: string; id: number; args: unknown[] }
  | { reply: number; result?: unknown; error?: Failure }

/** What remains of an error on its way; see `common/errors.ts`. */
interface Failure {
  name: string
  message: string
  reason?: string
  /** Of the system, such as "ENOSPC". */
  code?: string
}

export type Answer = (name: string, args: unknown[]) => unknown

/**
 * One end of a connection, as between the page and the host, or the page and a thread of its own;
 * both ends are alike. Requests and answers travel as JSON texts. Raw bytes travel as they are,
 * behind the number of their request.
 */
export class Peer {
  readonly #send: (data: string | Uint8Array<ArrayBuffer>) => void
  readonly #answer: Answer
  readonly #waiting = new Map<number, Waiting>()
  #lastId = 0

  constructor(send: (data: string | Uint8Array<ArrayBuffer>) => void, answer: Answer) {
    this.#send = send
    this.#answer = answer
  }

  call(name: string, ...args: unknown[]): Promise<unknown> {
    const id = ++this.#lastId
    return new Promise((resolve, reject) => {
      this.#waiting.set(id, { resolve, reject })
      this.#send(JSON.stringify({ call: name, id, args } satisfies Message))
    })
  }

  /** Sends a message that needs no reply. */
  tell(name: string, ...args: unknown[]) {
    this.#send(JSON.stringify({ call: name, id: 0, args } satisfies Message))
  }

  async receive(data: string | Uint8Array) {
    if (typeof data !== 'string') {
      const id = new DataView(data.buffer, data.byteOffset).getUint32(0)
      this.#settle(id)?.resolve(data.subarray(4))
      return
    }
    const message = JSON.parse(data) as Message
    if ('call' in message) return this.#reply(message.id, message.call, message.args)
    const waiting = this.#settle(message.reply)
    const { error } = message
    if (error) waiting?.reject(Object.assign(new Error(error.message), error))
    else waiting?.resolve(message.result)
  }

  /** The connection is gone: every request that still waits fails with this error. */
  lost(error: Error) {
    for (const { reject } of this.#waiting.values()) reject(error)
    this.#waiting.clear()
  }

  #settle(id: number) {
    const waiting = this.#waiting.get(id)
    this.#waiting.delete(id)
    return waiting
  }

  async #reply(id: number, name: string, args: unknown[]) {
    try {
      const result = await this.#answer(name, args)
      if (id === 0) return
      if (result instanceof Uint8Array) {
        const frame = new Uint8Array(4 + result.length)
        new DataView(frame.buffer).setUint32(0, id)
        frame.set(result, 4)
        this.#send(frame)
      } else {
        this.#send(JSON.stringify({ reply: id, result } satisfies Message))
      }
    } catch (thrown) {
      if (id === 0) throw thrown
      const error: Failure = thrown instanceof Error ? thrown : new Error(String(thrown))
      const { name, message, reason, code } = error
      const failure = { name, message, reason, code }
      this.#send(JSON.stringify({ reply: id, error: failure } satisfies Message))
    }
  }
}

interface Waiting {
  resolve: (value: unknown) => void
  reject: (error: Error) => void
}
