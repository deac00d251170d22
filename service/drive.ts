/*
 * Answers what the application asks about a user's Drive: connecting, picking files, opening
 * uploads and recording how they ended. The handlers change the signed-in account in place. A
 * check in the middle of the chain guards the routes after it, so the place of a route decides
 * whether it needs a connection. An upload begins in `/upload-session`, which lists it in
 * `driveUploads` and answers the address for its bytes, and ends in `/complete`, which takes it
 * off that list and records an item.
 */
import { type Context, Hono } from 'hono'
import { z } from 'zod'
import { number, text } from '../common/checks'
import type { DriveItem, DriveStatus, PickedDriveFile } from '../common/drive'
import { bodyOf } from './body'
import type { DriveVisits } from './google/driveVisits'
import type { Google } from './google/google'
import type { Seal } from './seal'
import { asNow, type SignedIn } from './session'

interface StoredItem extends DriveItem {
  /** Tells whether a file is there already. */
  source_key: string
  /**
   * Null after a failed upload.
   */
  drive_file_id: string | null
}

export interface DriveFile extends PickedDriveFile {
  mimeType?: string
}

/** A file on its way into the Drive. What has arrived of it is stored under its id. */
export interface DriveUpload extends DriveFile {
  size: number
  sourceKey: string
  /** Milliseconds since the epoch. */
  startedAt: number
}

export interface DriveState {
  driveAccount: { email: string; needsReconnect: boolean } | null
  /** How the last upload of each file has ended. */
  driveItems: StoredItem[]
  /** What the user can pick; the latest ones last. */
  driveFiles: DriveFile[]
  /** Those that the application has not yet called complete. */
  driveUploads: DriveUpload[]
}

const DAY_MS = 24 * 3600_000
const UPLOAD_VALID_MS = 7 * DAY_MS
const TOKEN_VALID_MS = 3600_000

/** Where Google answers when there is no stand-in for it. */
const GOOGLE = 'https://www.googleapis.com'

/**
 * Short, because the link that brings picked files to the application names them all, and Windows
 * passes on about 2,000 characters.
 */
export const newDriveFileId = () => crypto.randomUUID().slice(-12)

const outcome = z.object({
  sourceKey: text,
  fileName: text,
  driveFileId: text.nullable(),
  sizeBytes: number,
  error: text.nullable(),
})

/**
 * The size must be positive, because a download takes a stored size of 0 for a missing file.
 */
const newUpload = z.object({
  fileName: text,
  mimeType: text,
  sizeBytes: z.int().positive(),
  sourceKey: text,
})

const refusal = (c: Context, status: 403 | 409 | 507, code: string, message: string) =>
  c.json({ code, message }, status)

/**
 * In `/status` the account is spread over the defaults, so its own `needsReconnect` wins;
 * spreading null adds nothing. Without `google`, free room is not checked and no bytes are
 * removed.
 */
export const drive = (seal: Seal, visits: DriveVisits, google?: Google) =>
  new Hono<SignedIn<DriveState>>()
    .get('/status', (c) =>
      c.json<DriveStatus>({
        connected: c.var.account.driveAccount !== null,
        needsReconnect: false,
        ...c.var.account.driveAccount,
        standIn: true,
      }),
    )
    .get('/connect', (c) => {
      const picks = c.req.query('pick') === '1'
      return c.json({ url: visits.start(c, { step: 'connect', picks }) })
    })
    .post('/disconnect', (c) => {
      // Comes before the change, while the account still holds the connection to put back if the
      // new state cannot be kept.
      c.var.ifNotKept(asNow(c.var.account, 'driveAccount'))
      c.var.account.driveAccount = null
      return c.json({})
    })
    .get('/items', (c) => c.json({ items: c.var.account.driveItems }))
    .post('/complete', async (c) => {
      const { account } = c.var
      const { fileName, sizeBytes, sourceKey, driveFileId, error } = await bodyOf(c, outcome)
      // A failure gives way to the next outcome of the same file, a success only to a report of
      // the same id. So failed, then `x`, then `x` again leaves one item, and a later failure
      // stands beside it.
      const isReplaced = (item: StoredItem) =>
        item.source_key === sourceKey &&
        (item.status === 'failed' || item.drive_file_id === driveFileId)
      const replaced = account.driveItems.filter(isReplaced)
      const added: StoredItem = {
        id: crypto.randomUUID(),
        file_name: fileName,
        size_bytes: sizeBytes,
        status: driveFileId ? 'uploaded' : 'failed',
        error,
        created_at: Date.now(),
        source_key: sourceKey,
        drive_file_id: driveFileId,
      }
      account.driveItems = [...account.driveItems.filter((item) => !isReplaced(item)), added]
      // A failure brings a null id, which matches no upload, so the upload stays open for another
      // try.
      const ended = account.driveUploads.filter(({ id }) => id === driveFileId)
      account.driveUploads = account.driveUploads.filter((upload) => !ended.includes(upload))
      // Works on the lists as they are when it runs, not on copies from before, so what other
      // requests have changed meanwhile is not lost.
      c.var.ifNotKept(() => {
        const others = account.driveItems.filter((item) => item !== added)
        account.driveItems = [...others, ...replaced]
        account.driveUploads = [...account.driveUploads, ...ended]
      })
      return c.json({})
    })
    // What follows needs the user's Drive.
    .use(async (c, next) => {
      const { driveAccount } = c.var.account
      if (!driveAccount) return refusal(c, 409, 'NOT_CONNECTED', 'Chưa kết nối Google Drive')
      if (driveAccount.needsReconnect) {
        return refusal(c, 403, 'REAUTH_REQUIRED', 'Cần kết nối lại Google Drive')
      }
      await next()
    })
    .post('/picker-ticket', async (c) => {
      const { mimeTypes } = await bodyOf(c, z.object({ mimeTypes: z.array(text).optional() }))
      return c.json({ url: visits.start(c, { step: 'pick', mimeTypes }) })
    })
    .post('/token', (c) => {
      // The token itself carries its end and its user, which `googleApi` reads back, so no list of
      // tokens is kept.
      const until = Date.now() + TOKEN_VALID_MS
      return c.json({ accessToken: seal.keyFor(`${until}.${c.var.session.userId}`) })
    })
    .post('/picked', async (c) => {
      const { fileIds } = await bodyOf(c, z.object({ fileIds: z.array(text) }))
      const { driveFiles } = c.var.account
      // An unknown id becomes an empty list, which `flatMap` drops; the others keep the order
      // asked for.
      const files = fileIds.flatMap((id) => driveFiles.find((file) => file.id === id) ?? [])
      return c.json({ files: files.map(({ id, name, size }) => ({ id, name, size })) })
    })
    .post('/upload-session', async (c) => {
      const { account } = c.var
      const { fileName: name, sizeBytes: size, mimeType, sourceKey } = await bodyOf(c, newUpload)
      // Failed items have no id and are passed over, so only a stored file spares the upload.
      const uploaded = account.driveItems.find(
        (item) => item.source_key === sourceKey && item.drive_file_id,
      )
      if (uploaded) {
        return c.json({
          alreadyUploaded: true,
          driveFileId: uploaded.drive_file_id,
          sessionUri: '',
        })
      }

      // Must come before the search below, or an expired upload could be taken up again.
      await endOldUploads(account, google)
      // The size counts too: a file that has changed its length must not continue the bytes of the
      // former one.
      const isSame = (open: DriveUpload) => open.sourceKey === sourceKey && open.size === size
      let upload = account.driveUploads.find(isSame)
      if (!upload) {
        const id = newDriveFileId()
        upload = { id, name, size, mimeType, sourceKey, startedAt: Date.now() }
        account.driveUploads = [...account.driveUploads, upload]
      }
      // Asked for a resumed upload too, of which only the missing bytes need room. After a refusal
      // the upload stays listed, and the next try finds it.
      const isFull = google && !(await google.files.hasRoomFor(upload))
      if (isFull) return refusal(c, 507, 'STORAGE_FULL', 'Google Drive đã hết dung lượng')
      // The id goes out sealed, and `googleApi` finds the upload by opening the key.
      const query = new URLSearchParams({
        uploadType: 'resumable',
        upload_id: seal.keyFor(upload.id),
      })
      const sessionUri = `${(await google?.address()) ?? GOOGLE}/upload/drive/v3/files?${query}`
      return c.json({ alreadyUploaded: false, driveFileId: null, sessionUri })
    })

/** Removes what has arrived of files that were never completed. */
async function endOldUploads(account: DriveState, google?: Google) {
  const isOld = ({ startedAt }: DriveUpload) => startedAt + UPLOAD_VALID_MS < Date.now()
  const old = account.driveUploads.filter(isOld)
  // The list is cut before the first `await`, so no request can find an upload whose bytes are
  // being removed.
  account.driveUploads = account.driveUploads.filter((upload) => !isOld(upload))
  for (const { id } of old) {
    // A file that has arrived in full is among `driveFiles` even if `complete` never came. Its
    // bytes stay, for the user can still pick it.
    if (!account.driveFiles.some((file) => file.id === id)) await google?.files.remove(id)
  }
}
