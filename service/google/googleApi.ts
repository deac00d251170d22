/*
 * Takes the bytes of uploads in parts and gives stored files out. Requests carry no session: a
 * sealed key names the upload, a sealed token the user, and both are looked up in the state each
 * time, so a disconnected Drive ends them at once. When the last byte is stored, the file joins
 * `driveFiles`, from which downloads are served.
 */
import { md5 } from '@noble/hashes/legacy.js'
import { bytesToHex } from '@noble/hashes/utils.js'
import { type Context, Hono } from 'hono'
import type { Seal } from '../seal'
import type { Account, ServiceState } from '../state'
import type { StoredFiles } from '../storedFiles'

/** What Google answers to the application itself: it takes uploads, and gives files out. */
export function googleApi(state: ServiceState, seal: Seal, files: StoredFiles) {
  function findUpload(key: string) {
    const id = seal.textOf(key)
    for (const account of state.accounts) {
      const upload = account.driveUploads.find((open) => open.id === id)
      if (upload && account.driveAccount) return { account, upload }
    }
    return null
  }

  function findAccount(c: Context): Account | undefined {
    const [, token = ''] = /^Bearer (.+)$/.exec(c.req.header('Authorization') ?? '') ?? []
    const [until, userId] = seal.textOf(token)?.split('.') ?? []
    const account = state.accounts.find(({ user }) => user.id === userId)
    // A token that cannot be opened leaves `until` undefined, which becomes NaN and fails the
    // comparison.
    return account?.driveAccount && Number(until) > Date.now() ? account : undefined
  }

  return new Hono()
    .put('/upload/drive/v3/files', async (c) => {
      const found = findUpload(c.req.query('upload_id') ?? '')
      if (!found) return c.text('No such upload session.', 404)
      const { account, upload } = found
      const { id, name, mimeType, size } = upload

      const range = c.req.header('Content-Range') ?? ''
      const [, first, last, total] = /^bytes (?:\*|(\d+)-(\d+))\/(\d+)$/.exec(range) ?? []
      if (Number(total) !== size) return c.text(`The file has ${size} bytes.`, 400)
      // `first` is text, so `0` counts as given; only the form with `*` skips the append.
      if (first) {
        // For `0-1/3` the header must announce 1 - 0 + 1 = 2 bytes.
        const isWhole = Number(c.req.header('Content-Length')) === Number(last) - Number(first) + 1
        if (!isWhole || Number(last) >= size) return c.text('The range is wrong.', 400)
        await files.append(id, Number(first), c.req.raw.body ?? new ReadableStream())
      }

      // Read from the store, because an append that does not start at the stored end changes
      // nothing; the sender learns where to go on.
      const stored = await files.size(id)
      if (stored < size) {
        const headers: HeadersInit = stored > 0 ? { Range: `bytes=0-${stored - 1}` } : {}
        return new Response(null, { status: 308, headers })
      }
      // A repeated last request comes here again and must not list the file twice.
      if (!account.driveFiles.some((file) => file.id === id)) {
        account.driveFiles = [...account.driveFiles, { id, name, mimeType, size }]
      }
      return c.json({ id, name, mimeType })
    })
    .get('/drive/v3/files/:id', async (c) => {
      const account = findAccount(c)
      if (!account) return c.text('The access token is not valid.', 401)
      const file = account.driveFiles.find(({ id }) => id === c.req.param('id'))
      const size = file && (await files.size(file.id))
      // Covers both an unknown id and a file without stored bytes.
      if (!size) return c.text('No such file.', 404)
      if (c.req.query('alt') !== 'media') {
        const digest = md5.create()
        // Hashed piece by piece, so a large file need not fit into memory.
        for await (const bytes of files.read(file.id)) digest.update(bytes)
        return c.json({ md5Checksum: bytesToHex(digest.digest()) })
      }
      return c.body(files.read(file.id), 200, {
        'Content-Type': file.mimeType ?? 'application/octet-stream',
        'Content-Length': String(size),
      })
    })
}
