import { createHash, randomUUID } from 'node:crypto'
import { once } from 'node:events'
import { accessSync, constants, mkdirSync, openSync, renameSync, statSync } from 'node:fs'
import { connect, createServer, type Server, type Socket } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { text } from 'node:stream/consumers'
import { setTimeout } from 'node:timers/promises'
import { log } from '../lib/log'

/** In bytes. Longer socket paths are cut off by the system. */
const LONGEST_SOCKET_PATH = 90

/** Without any answer from the application that runs. */
const LONGEST_WAIT_MS = 5000

/** What it says to a later start: that it has taken over, or that it is just beginning or ending. */
const TAKEN = 'ok'
const NOT_NOW = 'wait'

/** A data folder has one socket; whoever listens on it is the running application. */
function socketPath(appDataDir: string) {
  const id = createHash('sha256').update(appDataDir).digest('hex').slice(0, 16)
  if (process.platform === 'win32') return `\\\\.\\pipe\\quorvane-tools-${id}`
  const path = join(appDataDir, 'instance.sock')
  if (Buffer.byteLength(path) <= LONGEST_SOCKET_PATH) return path
  // A shorter way to the same place: whatever lies in /tmp, other users of the computer may get hold of.
  if (process.platform === 'linux') {
    return `/proc/self/fd/${openSync(appDataDir, 'r')}/instance.sock`
  }
  return join(tmpdir(), `quorvane-tools-${id}.sock`) // on macOS, this folder is the user's own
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

interface Instance {
  /**
   * Receives the command line of every later start. While it is null, before the application is
   * ready and when it ends, later starts wait.
   */
  onSecondStart: ((args: string[]) => void) | null
  close(): void
}

/**
 * Makes this process the one application on its data folder. When there is one already, that one
 * receives this command line, and the answer is null.
 */
export async function becomeOnlyInstance(
  appDataDir: string,
  args: string[],
): Promise<Instance | null> {
  makeWritable(appDataDir)
  const path = socketPath(appDataDir)
  const server = createServer((socket) => {
    let sent = ''
    socket.setEncoding('utf8')
    socket.on('error', () => {})
    socket.on('data', (part) => {
      sent += part
      if (!sent.endsWith('\n')) return
      if (!instance.onSecondStart) return socket.end(NOT_NOW)
      socket.end(TAKEN)
      instance.onSecondStart(JSON.parse(sent))
    })
  })
  const instance: Instance = { onSecondStart: null, close: () => server.close() }
  /** Null while the one that runs answers. */
  let silentSince: number | null = Date.now()
  while (silentSince === null || Date.now() - silentSince < LONGEST_WAIT_MS) {
    if (await listens(server, path)) return instance
    const running = await connectTo(path)
    if (running) {
      const answer = await handOver(running, args)
      if (answer === TAKEN) return null
      if (answer === NOT_NOW) {
        if (silentSince !== null) log.info('[main] waiting until another start or end is over')
        silentSince = null // it may have much to write before it ends, and that must not be lost
      } else {
        silentSince ??= Date.now()
      }
    } else if (process.platform !== 'win32' && (await replacesStale(server, path))) {
      return instance
    }
    await setTimeout(50)
  }
  throw new Error(
    'Ứng dụng đang chạy nhưng không phản hồi. Hãy kết thúc nó trong trình quản lý tác vụ rồi mở lại.\n\n' +
      'The app is running already, but does not answer. End it in the task manager, then start it again.',
  )
}

function makeWritable(appDataDir: string) {
  try {
    mkdirSync(appDataDir, { recursive: true })
    accessSync(appDataDir, constants.W_OK)
  } catch (cause) {
    const remedy = 'Allow it to, or choose another folder with --user-data=<folder>.'
    throw new Error(`The application may not write in its folder ${appDataDir}. ${remedy}`, {
      cause,
    })
  }
}

async function handOver(running: Socket, args: string[]) {
  running.setTimeout(LONGEST_WAIT_MS, () => running.destroy())
  running.write(`${JSON.stringify(args)}\n`) // a pipe of Windows that is ended brings no answer
  return text(running).catch(() => '')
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
 * Elsewhere than on Windows, a killed application leaves its socket behind. Several starts may find
 * it dead at once; each puts its own in that place, and the last one to do so has it.
 */
async function replacesStale(server: Server, path: string) {
  const own = `${path}.${randomUUID().slice(0, 8)}`
  await listens(server, own)
  const { ino } = statSync(own)
  renameSync(own, path)
  await setTimeout(50)
  if (statSync(path, { throwIfNoEntry: false })?.ino === ino) return true
  await new Promise((resolve) => server.close(resolve))
  return false
}
