/*
 * Passes bytes between clients on a port of its own and the site's port, so a test can break the
 * link while the site's server stays up.
 */
import { once } from 'node:events'
import { type AddressInfo, connect, createServer, type Socket } from 'node:net'

/** A connection to a server of this computer that can be cut, and comes back under the same address. */
export async function makeLine(site: string) {
  const sockets = new Set<Socket>()
  const server = createServer((socket) => {
    const other = connect(Number(new URL(site).port), '127.0.0.1')
    for (const one of [socket, other]) {
      sockets.add(one)
      one
        .on('error', () => {})
        .on('close', () => {
          // Either end closing takes the other along, so neither side keeps half a connection.
          sockets.delete(one)
          for (const end of [socket, other]) end.destroy()
        })
    }
    socket.pipe(other).pipe(socket)
  })
  const open = async (port: number) => {
    server.listen(port, '127.0.0.1')
    await once(server, 'listening')
    return (server.address() as AddressInfo).port
  }
  // Port 0 lets the system choose; `open` later reuses that number, which keeps `address` valid.
  const port = await open(0)
  return {
    address: Object.assign(new URL(site), { port }).origin,
    open: () => open(port),
    cut() {
      server.close()
      for (const socket of sockets) socket.destroy()
    },
  }
}
