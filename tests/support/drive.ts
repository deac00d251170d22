import { mkdtemp, rm } from 'node:fs/promises'
import type { IncomingMessage } from 'node:http'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { filesInFolder } from '../../service/filesInFolder'
import { startGoogleServer } from '../../service/google/googleServer'
import { readForm } from '../../service/google/readForm'
import { createRouter } from '../../service/router'
import { signedInState } from '../../service/signedInState'
import { type Account, newAccount } from '../../service/state'

const TOKEN = 'secret'

/** Answers a request to Google in its place, or does something to it before it is answered. */
type Fault = (connection: IncomingMessage['socket']) => Response | undefined | Promise<undefined>

/** The online service with Google's part, and a user who is signed in and has connected a Drive. */
export async function startDrive(data: Partial<Account> = {}) {
  const folder = await mkdtemp(join(tmpdir(), 'quorvane-drive-'))
  const driveAccount = { email: 'lan@example.com', needsReconnect: false }
  const account = { ...newAccount('Lan'), driveAccount, ...data }
  const state = signedInState(account, TOKEN)

  const faults: Fault[] = []
  /** The ranges that were sent, oldest first. */
  const ranges: (string | null)[] = []
  const google = await startGoogleServer(async (request, env) => {
    ranges.push(request.headers.get('Content-Range'))
    const { socket } = (env as { incoming: IncomingMessage }).incoming
    return (await faults.shift()?.(socket)) ?? service.fetch(request, env)
  })
  const start = () =>
    createRouter(state, {
      google: {
        address: async () => `https://${google.host}`,
        files: filesInFolder(join(folder, 'drive')),
        readForm,
      },
    })
  let service = start()

  const ask = (path: string, body?: object) =>
    service.fetch(
      new Request(`http://127.0.0.1/server/drive/${path}`, {
        method: body ? 'POST' : 'GET',
        headers: { Authorization: `Bearer ${TOKEN}` },
        body: body && JSON.stringify(body),
      }),
    )
  return {
    account,
    folder,
    google,
    faults,
    ranges,
    /** Asks as the application's page does; with a body, it posts that. */
    ask: async (path: string, body?: object) => (await ask(path, body)).json(),
    /** Opens or sends a page of the service as a browser does. */
    browse: async (address: string, init?: RequestInit) =>
      service.fetch(new Request(new URL(address, 'http://127.0.0.1'), init)),
    /** Keeps the state and the files, and nothing else. */
    restart() {
      service = start()
    },
    async stop() {
      google.close()
      await rm(folder, { recursive: true })
    },
  }
}

export const aFile = (sourceKey: string, sizeBytes: number) => ({
  fileName: 'áo thun.mp4',
  mimeType: 'video/mp4',
  source: 'desktop-export',
  sourceKey,
  sizeBytes,
})
