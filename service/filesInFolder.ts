import { createReadStream } from 'node:fs'
import { mkdir, rm, stat, statfs, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { Readable } from 'node:stream'
import type { StoredFiles } from './storedFiles'

/** For the application, which loses work when the disk is full. */
const KEPT_FREE_BYTES = 1e9

/** Keeps files in a folder, each under its id. */
export function filesInFolder(folder: string): StoredFiles {
  const pathOf = (id: string) => join(folder, id)
  const size = (id: string) =>
    stat(pathOf(id)).then(
      (found) => found.size,
      () => 0,
    )
  const ready = () => mkdir(folder, { recursive: true, mode: 0o700 }) // for this user's eyes only

  /** The last work on each file, for two uploads may bring the same one. */
  const turns = new Map<string, Promise<void>>()
  function inTurn(id: string, work: () => Promise<void>) {
    const turn = (turns.get(id) ?? Promise.resolve()).catch(() => {}).then(work)
    turns.set(id, turn)
    return turn.finally(() => {
      if (turns.get(id) === turn) turns.delete(id)
    })
  }

  return {
    size,
    append: (id, from, bytes) =>
      inTurn(id, async () => {
        if ((await size(id)) !== from) return
        await ready()
        await writeFile(pathOf(id), bytes, { flag: 'a' })
      }),
    read: (id) => Readable.toWeb(createReadStream(pathOf(id))) as ReadableStream,
    remove: (id) => rm(pathOf(id), { force: true }),
    async hasRoomFor(file) {
      await ready()
      const missing = file.size - (await size(file.id))
      const { bavail, bsize } = await statfs(folder)
      return missing === 0 || missing < bavail * bsize - KEPT_FREE_BYTES
    },
  }
}
