import { parseJsonOrNull } from '../../common/parseJsonOrNull'
import { logInfo } from '../client/logging'
import { API_BASE } from './service'
import { LONGEST_WAIT_MS } from './serviceRequest'

const PING_EVERY_MS = 15_000

/** "refused" when the service accepted no connection, "dropped" when one was lost. */
export type SocketEnd = 'authorized' | 'denied' | 'dropped' | 'refused'

/** Listens at one socket until it says how the sign-in ended, or is closed. */
export const waitDeviceSocket = (code: string, signal: AbortSignal, remainingMs: number) =>
  new Promise<SocketEnd>((resolve) => {
    const query = new URLSearchParams({ code })
    const socket = new WebSocket(`${API_BASE.replace('http', 'ws')}/server/device/ws?${query}`)
    const listeners = new AbortController()
    const whileOpen = { signal: listeners.signal }
    let ping: ReturnType<typeof setInterval> | undefined

    function settle(end: SocketEnd) {
      clearTimeout(expiry)
      clearTimeout(silence)
      clearInterval(ping)
      listeners.abort()
      socket.close()
      resolve(end)
    }
    const lost = () => settle(ping === undefined ? 'refused' : 'dropped')
    const expiry = setTimeout(lost, remainingMs)
    // Some networks let requests through, but leave a socket without an answer for minutes.
    const silence = setTimeout(lost, LONGEST_WAIT_MS)
    for (const event of ['close', 'error']) socket.addEventListener(event, lost, whileOpen)
    signal.addEventListener('abort', lost, whileOpen)

    const sendPing = () => socket.send('ping')
    const connected = () => {
      logInfo('[device-login] ws connected')
      clearTimeout(silence)
      sendPing()
      ping = setInterval(sendPing, PING_EVERY_MS)
    }
    socket.addEventListener('open', connected, whileOpen)

    const hear = ({ data }: MessageEvent) => {
      const message = typeof data === 'string' ? parseJsonOrNull(data) : null
      const type = (message as { type?: unknown } | null)?.type
      if (type === 'authorized') settle('authorized')
      if (type === 'denied' || type === 'cancelled') settle('denied')
    }
    socket.addEventListener('message', hear, whileOpen)
  })
