import { type Answer, Peer } from '../../../common/peer'
import { keepKey, signed } from './key'

const RETRY_MS = 1000

/** Once the first checks are done, there is a screen in its place. */
const isStarting = () => document.getElementById('splash') !== null

interface Changes {
  /** The host, which has just served the page, doesn't let it connect at the second try either. */
  refused(): void
  /** It stands again after a break. */
  restored(): void
}

/** The page's end of the connection to the host. Requests wait until it stands. */
export function connectToHost(answer: Answer, { refused, restored }: Changes): Peer {
  let socket: WebSocket
  let hasStood = false
  let hasFailed = false
  let lacksAnswers = false
  let unsent: (string | Uint8Array<ArrayBuffer>)[] = []
  const peer = new Peer((data) => {
    if (socket.readyState === WebSocket.OPEN) socket.send(data)
    else unsent.push(data)
  }, answer)

  function open() {
    socket = new WebSocket(`ws://${location.host}${signed('/bridge')}`)
    socket.binaryType = 'arraybuffer'
    socket.onopen = () => {
      if (lacksAnswers) return location.reload()
      keepKey()
      for (const data of unsent) socket.send(data)
      unsent = []
      if (hasStood) restored()
      hasStood = true
    }
    socket.onmessage = ({ data }) =>
      peer.receive(typeof data === 'string' ? data : new Uint8Array(data))
    socket.onclose = () => {
      if (!hasStood && hasFailed) return refused()
      hasFailed = true
      setTimeout(open, RETRY_MS)
      if (!hasStood) return
      // A page that starts without some answers would take its user for a stranger.
      lacksAnswers ||= isStarting()
      if (lacksAnswers) return
      unsent = []
      peer.lost(new Error('The app has ended. Start it again to continue.'))
    }
  }
  open()
  return peer
}
