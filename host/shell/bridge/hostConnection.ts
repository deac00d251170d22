import { type Answer, Peer } from '../../../common/peer'
import { keepKey, signed } from './key'

const RETRY_MS = 1000

/** Once the first checks are done, there is a screen in its place. */
const isStarting = () => document.getElementById('splash') !== null

/**
 * The page's end of the connection to the host. Requests wait until it stands. `refused` is called
 * when the host, which has just served the page, doesn't let it connect at the second try either.
 */
export function connectToHost(answer: Answer, refused: () => void): Peer {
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
      hasStood = true
      keepKey()
      for (const data of unsent) socket.send(data)
      unsent = []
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
      peer.lost(new Error('The application has ended. Start it again to go on.'))
    }
  }
  open()
  return peer
}
