import { type Answer, Peer } from '../../../common/peer'

const RETRY_MS = 1000

/** The page's end of the connection to the host. Requests wait until it stands. */
export function connectToHost(answer: Answer): Peer {
  let socket: WebSocket
  let unsent: (string | Uint8Array<ArrayBuffer>)[] = []
  const peer = new Peer((data) => {
    if (socket.readyState === WebSocket.OPEN) socket.send(data)
    else unsent.push(data)
  }, answer)

  function open() {
    socket = new WebSocket(`ws://${location.host}/bridge`)
    socket.binaryType = 'arraybuffer'
    socket.onopen = () => {
      for (const data of unsent) socket.send(data)
      unsent = []
    }
    socket.onmessage = ({ data }) =>
      peer.receive(typeof data === 'string' ? data : new Uint8Array(data))
    socket.onclose = () => {
      unsent = []
      peer.lost(new Error('The application has ended. Start it again to go on.'))
      setTimeout(open, RETRY_MS)
    }
  }
  open()
  return peer
}
