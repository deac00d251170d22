import { type Context, Hono } from 'hono'
import type { DriveItem, DriveStatus, PickedDriveFile } from '../common/drive'
import type { SignedIn } from './session'

interface StoredItem extends DriveItem {
  /** Tells whether a file is there already. */
  source_key: string
  drive_file_id: string | null
}

export interface DriveState {
  driveAccount: { email: string; needsReconnect: boolean } | null
  /** Every upload that has ended. */
  driveItems: StoredItem[]
  /** What the user can pick. */
  driveFiles: PickedDriveFile[]
}

/** Google's own pages and uploads have no answers yet. */
const googleUrl = (c: Context, path: string) => new URL(`/google/${path}`, c.req.url).href

export const drive = new Hono<SignedIn<DriveState>>()
  .get('/status', (c) =>
    c.json<DriveStatus>({
      connected: c.var.account.driveAccount !== null,
      needsReconnect: false,
      ...c.var.account.driveAccount,
    }),
  )
  .get('/connect', (c) => c.json({ url: googleUrl(c, `consent${new URL(c.req.url).search}`) }))
  .post('/disconnect', (c) => {
    c.var.account.driveAccount = null
    return c.json({})
  })
  .get('/items', (c) => c.json({ items: c.var.account.driveItems }))
  .post('/complete', async (c) => {
    const { fileName, sizeBytes, sourceKey, driveFileId, error } = await c.req.json()
    const item: StoredItem = {
      id: crypto.randomUUID(),
      file_name: fileName,
      size_bytes: sizeBytes,
      status: driveFileId ? 'uploaded' : 'failed',
      error,
      created_at: Date.now(),
      source_key: sourceKey,
      drive_file_id: driveFileId,
    }
    c.var.account.driveItems = [...c.var.account.driveItems, item]
    return c.json({})
  })
  // What follows needs the user's Drive.
  .use(async (c, next) => {
    const { driveAccount } = c.var.account
    if (!driveAccount) {
      return c.json({ code: 'NOT_CONNECTED', message: 'Chưa kết nối Google Drive' }, 409)
    }
    if (driveAccount.needsReconnect) {
      return c.json({ code: 'REAUTH_REQUIRED', message: 'Cần kết nối lại Google Drive' }, 403)
    }
    await next()
  })
  .post('/picker-ticket', async (c) => {
    const { mimeTypes = [] } = await c.req.json()
    return c.json({ url: googleUrl(c, `picker?${new URLSearchParams({ mimeTypes })}`) })
  })
  .post('/token', (c) => c.json({ accessToken: crypto.randomUUID() }))
  .post('/picked', async (c) => {
    const { fileIds } = await c.req.json()
    return c.json({ files: c.var.account.driveFiles.filter(({ id }) => fileIds.includes(id)) })
  })
  .post('/upload-session', async (c) => {
    const { sourceKey } = await c.req.json()
    const uploaded = c.var.account.driveItems.find(
      (item) => item.source_key === sourceKey && item.drive_file_id,
    )
    return c.json({
      alreadyUploaded: uploaded !== undefined,
      driveFileId: uploaded?.drive_file_id ?? null,
      sessionUri: uploaded ? '' : googleUrl(c, `upload/${crypto.randomUUID()}`),
    })
  })
