import { createHash } from 'node:crypto'
import { once } from 'node:events'
import { linkSync, mkdirSync, renameSync, rmSync } from 'node:fs'
import { connect, createServer, type Server, type Socket } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { text } from 'node:stream/consumers'

/** Longer socket paths are cut off by the system. */
const LONGEST_SOCKET_PATH = 100

/** A data folder has one socket; whoever listens on it is the running application. */
function socketPath(appDataDir: string) {
  const id = createHash('sha256').update(appDataDir).digest('hex').slice(0, 16)
  if (process.platform === 'win32') return `\\\\.\\pipe\\quorvane-tools-${id}`
  const path = join(appDataDir, 'instance.sock')
  return path.length <= LONGEST_SOCKET_PATH ? path : join(tmpdir(), `quorvane-tools-${id}.sock`)
}

export async function connectTo(path: string): Promise<Socket | null> {
  const socket = connect(path)
  try {
    await once(socket, 'connect')
    return socket
  } catch {
    return null
  }
}

/**
 * Makes this process the one application on its data folder. When there is one already, that one
 * receives this command line, and the answer is null.
 */
export async function becomeOnlyInstance(
  appDataDir: string,
  argv: string[],
  onSecondInstance: (argv: string[]) => void,
): Promise<Server | null> {
  mkdirSync(appDataDir, { recursive: true })
  const path = socketPath(appDataDir)
  const server = createServer({ allowHalfOpen: true }, async (socket) => {
    socket.on('error', () => {})
    const sent = await text(socket).catch(() => '')
    socket.end('ok')
    if (sent) onSecondInstance(JSON.parse(sent))
  })
  for (;;) {
    const running = await connectTo(path)
    if (running) {
      running.end(JSON.stringify(argv))
      if ((await text(running).catch(() => '')) === 'ok') return null
    }
    if (await listens(server, path)) return server
    await removeStale(path)
  }
}

async function listens(server: Server, path: string) {
  server.listen(path)
  try {
    await once(server, 'listening')
    return true
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'EADDRINUSE') throw error
    return false
  }
}

/**
 * A killed application leaves its socket behind. It is moved aside before it is removed: should
 * another start have replaced it at this very moment, it is put back.
 */
async function removeStale(path: string) {
  const aside = `${path}.${process.pid}`
  try {
    renameSync(path, aside)
  } catch {
    return // somebody else removed it
  }
  const live = await connectTo(aside)
  if (live) {
    live.destroy()
    try {
      linkSync(aside, path)
    } catch {
      // a third start has taken the place
    }
  }
  rmSync(aside, { force: true })
}
