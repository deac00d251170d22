import { type Answer, Peer } from '../../../common/peer'
import { keepKey, signed } from './key'

const RETRY_MS = 1000

interface Changes {
  /** The host, which has just served the page, doesn't let it connect. */
  refused(): void
  /** It stands again after a break. */
  restored(): void
}

/** The page's end of the connection to the host. Requests wait until it stands. */
export function connectToHost(answer: Answer, { refused, restored }: Changes): Peer {
  let socket: WebSocket
  let hasStood = false
  let unsent: (string | Uint8Array<ArrayBuffer>)[] = []
  const peer = new Peer((data) => {
    if (socket.readyState === WebSocket.OPEN) socket.send(data)
    else unsent.push(data)
  }, answer)

  function open() {
    socket = new WebSocket(`ws://${location.host}${signed('/bridge')}`)
    socket.binaryType = 'arraybuffer'
    socket.onopen = () => {
      keepKey()
      for (const data of unsent) socket.send(data)
      unsent = []
      if (hasStood) restored()
      hasStood = true
    }
    socket.onmessage = ({ data }) =>
      peer.receive(typeof data === 'string' ? data : new Uint8Array(data))
    socket.onclose = () => {
      unsent = []
      peer.lost(new Error('The application has ended. Start it again to go on.'))
      if (hasStood) setTimeout(open, RETRY_MS)
      else refused()
    }
  }
  open()
  return peer
}
