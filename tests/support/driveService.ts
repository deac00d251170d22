import { mkdtemp, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { enqueueWrite, readFileGraceful } from '../../host/lib/atomicFile'
import { startService } from '../../service/service'
import { digestOf } from '../../service/session'
import { type Account, emptyState, newAccount } from '../../service/state'

const TOKEN = 'secret'

/** An online service with a user who is signed in and has connected a Drive. */
export async function startDriveService(data: Partial<Account> = {}) {
  const folder = await mkdtemp(join(tmpdir(), 'quorvane-drive-'))
  const driveAccount = { email: 'lan@example.com', needsReconnect: false }
  const account = { ...newAccount('Lan'), driveAccount, ...data }
  const sessions = [{ tokenDigest: digestOf(TOKEN), userId: account.user.id }]
  const state = { ...emptyState(), accounts: [account], sessions }
  await writeFile(join(folder, 'state.json'), JSON.stringify(state))

  const start = () =>
    startService({
      resourcesDir: folder,
      kept: { folder, port: 0, read: readFileGraceful, write: enqueueWrite },
    })
  let service = await start()
  return {
    folder,
    google: () => service.google(),
    answerNext: (path: string, answer: Parameters<typeof service.answerNext>[1]) =>
      service.answerNext(path, answer),
    /** Asks for a path of the Drive as the application's page does; with a body, it posts that. */
    async ask(path: string, body?: object) {
      const answer = await fetch(`${service.address}/server/drive/${path}`, {
        method: body ? 'POST' : 'GET',
        headers: { Authorization: `Bearer ${TOKEN}` },
        body: body && JSON.stringify(body),
      })
      return answer.json()
    },
    /** As after a kill: nothing is written at the end. */
    async restart() {
      await service.stop()
      service = await start()
    },
    async stop() {
      await service.stop()
      await rm(folder, { recursive: true })
    },
  }
}
