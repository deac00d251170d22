import { createHash, createHmac, randomBytes, randomUUID, timingSafeEqual } from 'node:crypto'
import { setMaxListeners } from 'node:events'
import { createWriteStream } from 'node:fs'
import { mkdir, rm } from 'node:fs/promises'
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { basename, join } from 'node:path'
import { pipeline } from 'node:stream/promises'
import { setTimeout } from 'node:timers/promises'
import { type WebSocket, WebSocketServer } from 'ws'
import type { OtherPage, Turn } from '../../common/bridge'
import { type Answer, Peer } from '../../common/peer'
import { log } from '../lib/log'
import { serveMedia } from './media'

export type Handler = (request: IncomingMessage, response: ServerResponse) => void

/** While the application is developed, modules of the page lie below `/media/`, too. */
const LOCAL_FILE = /^\/(media\/(local\/|[^/]*%)|imports\/)/

interface Options {
  appDataDir: string
  /** Serves the page's own files. */
  page: Handler
  /** The script that installs `api`, with the facts it needs. */
  bridgeScript: () => string
  /** Null while developing: the development server injects scripts of its own. */
  contentSecurityPolicy: string | null
  /** Answers the page's requests. */
  answer: Answer
}

/** A browser may have put a page to sleep that is still open. */
const LONGEST_SILENCE_MS = 2000

/** A page that was reloaded may not have closed its last connection yet, but answers no more. */
const isThere = (page: Peer) =>
  Promise.race([
    page.call('alive').then(
      () => 'open' as const,
      () => null,
    ),
    setTimeout(LONGEST_SILENCE_MS, 'open' as const, { ref: false }),
  ])

/** The page itself gives up a slow disk before. */
const LONGEST_LAST_SAVE_MS = 10_000

/**
 * What the user loses when the page ends now. It saves first what it can. One that sleeps or hangs has
 * nothing to say.
 */
export const lossOf = (page: Peer) =>
  Promise.race([
    page.call('event', 'page:ending').catch(() => null) as Promise<OtherPage | null | undefined>,
    setTimeout(LONGEST_LAST_SAVE_MS, null, { ref: false }),
  ])

/** What a page may ask while another one works: what it saves then would be older than that one's. */
const FOR_EVERY_PAGE = /^(ping$|telemetry:|bridge:)/

function endOfPage() {
  const end = new AbortController()
  setMaxListeners(0, end.signal) // Node.js would warn of the hundred requests that a page may have
  return end
}

/**
 * The window's browser maps this name to the server's port, so that the page has the same origin,
 * and with it the same storage, at every start.
 */
export const WINDOW_ORIGIN = 'http://quorvane.localhost'

/**
 * Serves the page, its media and the connection of its bridge on one loopback port, under the host
 * names of this server alone. The page's own files hold no secret; whatever reaches the user's files
 * needs an address that is signed with the random key of this run.
 */
export class LoopbackServer {
  readonly #options: Options
  readonly #key = randomBytes(24).toString('base64url')
  readonly #http = createServer((request, response) => this.#serve(request, response))
  readonly #sockets = new WebSocketServer({ noServer: true, maxPayload: 512 * 1024 * 1024 })
  readonly #pages = new Map<WebSocket, Peer>()
  #origins = new Set<string>()
  /** The page that works; another one waits until the user prefers it. */
  #atWork: WebSocket | undefined
  #gone = endOfPage()
  #isEnding = false

  constructor(options: Options) {
    this.#options = options
  }

  /** Listens, and answers the port. */
  async start(): Promise<number> {
    this.#http.on('upgrade', (request, socket, head) => {
      const { url = '', headers } = request
      if (!this.#isOwnOrigin(headers) || !url.startsWith('/bridge?') || !this.#isSigned(url)) {
        socket.end('HTTP/1.1 403 Forbidden\r\n\r\n')
        return
      }
      this.#sockets.handleUpgrade(request, socket, head, (page) => this.#connect(page))
    })
    const port = await this.#listen(usualPort(this.#options.appDataDir)).catch(() =>
      this.#listen(0),
    )
    this.#origins = new Set([WINDOW_ORIGIN, `http://127.0.0.1:${port}`, `http://localhost:${port}`])
    return port
  }

  /**
   * Where a browser on this machine finds the page. The path makes it load the page also where an
   * older one is open, which a change behind the `#` alone would not.
   */
  address(origin: string) {
    return `${origin}/start#key=${this.#key}`
  }

  /** Requests of the host to the page go to the one that works, or else to the one that came last. */
  get page(): Peer | undefined {
    return (this.#atWork && this.#pages.get(this.#atWork)) ?? [...this.#pages.values()].at(-1)
  }

  send(event: string, payload?: unknown) {
    for (const page of this.#pages.values()) page.tell('event', event, payload)
  }

  /**
   * Aborted when the page that works has gone, or none is connected any more. One that connects
   * again after a break has given up its requests as well.
   */
  get pageGone() {
    return this.#gone.signal
  }

  /**
   * Ends what the page has asked for without an answer, which it would take for a failure. It still hears of what is
   * finished by then.
   */
  endWork() {
    this.#isEnding = true
    this.#endRequests()
  }

  stop() {
    for (const socket of this.#pages.keys()) socket.terminate()
    this.#http.close()
    this.#http.closeAllConnections()
  }

  #listen(port: number) {
    return new Promise<number>((resolve, reject) => {
      this.#http.once('error', reject)
      this.#http.listen(port, '127.0.0.1', () => {
        this.#http.off('error', reject)
        resolve((this.#http.address() as AddressInfo).port)
      })
    })
  }

  #isOwnOrigin({ host, origin, 'sec-fetch-site': from }: IncomingMessage['headers']) {
    const isForeign = from === 'cross-site' || from === 'same-site' // another port is the same site
    return (
      !isForeign && this.#origins.has(`http://${host}`) && (!origin || this.#origins.has(origin))
    )
  }

  #isSigned(url: string) {
    const [path = '', signature = ''] = url.split('?signature=')
    const expected = createHmac('sha256', this.#key).update(path).digest()
    const given = Buffer.from(signature, 'hex')
    return expected.length === given.length && timingSafeEqual(expected, given)
  }

  #serve(request: IncomingMessage, response: ServerResponse) {
    const { url = '/' } = request
    const [path = '/'] = url.split('?')
    const { contentSecurityPolicy } = this.#options
    if (contentSecurityPolicy) response.setHeader('Content-Security-Policy', contentSecurityPolicy)
    if (!this.#isOwnOrigin(request.headers)) {
      response.writeHead(403).end()
    } else if (path === '/bridge.js') {
      response.setHeader('Content-Type', 'text/javascript')
      response.end(this.#options.bridgeScript())
    } else if (!LOCAL_FILE.test(path)) {
      this.#options.page(request, response)
    } else if (!this.#isSigned(url)) {
      response.writeHead(403).end()
    } else if (path.startsWith('/media/')) {
      serveMedia(path.replace(/^\/media(\/local(?=\/))?/, ''), request, response)
    } else {
      this.#import(path, request, response)
    }
  }

  #connect(socket: WebSocket) {
    const page = new Peer(
      (data) => socket.send(data),
      (name, args) => {
        if (name === 'bridge:takeTurn') return this.#takeTurn(socket, args[0] as Turn)
        const isOutOfTurn = this.#atWork !== undefined && this.#atWork !== socket
        if (isOutOfTurn && !FOR_EVERY_PAGE.test(name)) throw new Error('Another page works now.')
        return this.#answer(name, args)
      },
    )
    this.#pages.set(socket, page)
    socket.on('message', (data, isBinary) =>
      page.receive(isBinary ? (data as Buffer) : data.toString()),
    )
    socket.on('error', (error) => log.warn('[bridge] connection failed', error))
    socket.on('close', () => {
      this.#pages.delete(socket)
      page.lost(new Error('The page has gone.'))
      if (this.#atWork === socket) this.#putToWork(undefined)
      else if (this.#pages.size === 0) this.#endRequests()
    })
  }

  async #answer(...request: Parameters<Answer>) {
    try {
      return await this.#options.answer(...request)
    } finally {
      if (this.#isEnding) await new Promise(() => {})
    }
  }

  async #takeTurn(socket: WebSocket, turn: Turn): Promise<OtherPage | null> {
    const other = this.#atWork
    const page = other && this.#pages.get(other)
    if (page && other !== socket) {
      const loss = await (turn === 'ifFree' ? isThere(page) : lossOf(page))
      if (loss && !(loss === 'busy' && turn === 'stopWork')) return loss
      if (this.#atWork !== other) return this.#takeTurn(socket, turn)
      if (!this.#pages.has(socket)) return null // it was closed meanwhile
      page.tell('event', 'page:replaced')
    }
    if (this.#atWork !== socket) this.#putToWork(socket)
    return null
  }

  #putToWork(socket: WebSocket | undefined) {
    if (this.#atWork) this.#endRequests()
    this.#atWork = socket
  }

  #endRequests() {
    this.#gone.abort()
    this.#gone = endOfPage()
  }

  /** Keeps a copy of a file whose path the browser doesn't tell, and answers the copy's path. */
  async #import(urlPath: string, request: IncomingMessage, response: ServerResponse) {
    const folder = join(this.#options.appDataDir, 'imports', randomUUID())
    try {
      const path = join(folder, basename(decodeURIComponent(urlPath)))
      await mkdir(folder, { recursive: true })
      await pipeline(request, createWriteStream(path))
      response.end(path)
    } catch (error) {
      log.error('[bridge] import failed', error)
      await rm(folder, { recursive: true, force: true })
      response.writeHead(500).end()
    }
  }
}

/**
 * A port below those that systems hand out by themselves, always the same for a folder: a
 * browser that the user opens by hand then keeps its storage too.
 */
export function usualPort(folder: string) {
  return 20_000 + (createHash('sha256').update(folder).digest().readUInt16BE() % 10_000)
}
