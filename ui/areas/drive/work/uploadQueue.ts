import { createAtom } from '@xstate/store-react'
import { onHostEvent } from '../../../client/ipcClient'
import { baseName } from '../../../kit/format'
import type { DriveProblem } from './driveProblem'

/** Only finished rows make way for others: the rest is still to be backed up. */
const DRIVE_QUEUE_LIMIT = 50
const DRIVE_QUEUE_CLEAR_DELAY_MS = 6000

/** One file on its way to Drive. */
export interface DriveUploadRow {
  /** Tells the rows apart. */
  path: string
  name: string
  state: 'pending' | 'uploading' | 'done' | 'failed'
  /** In bytes, as is `total`. */
  uploaded: number
  /** Null until the upload has reported once. */
  total: number | null
  /** The catalogue key of what went wrong. */
  errorKey: DriveProblem | null
  /** Milliseconds since the epoch. */
  updatedAt: number
}

export interface DriveUploadSummary {
  /** Waiting or uploading. */
  active: number
  done: number
  failed: number
  /** Of all bytes, 0 to 100. */
  percent: number
  total: number
}

/** The oldest row first. Every change makes a new list. */
export const uploadQueue = createAtom<readonly DriveUploadRow[]>([])
let hearsProgress = false
let pendingClear: ReturnType<typeof setTimeout> | undefined

export const isDone = ({ state }: DriveUploadRow) => state === 'done'
export const isFailed = ({ state }: DriveUploadRow) => state === 'failed'
export const isActive = ({ state }: DriveUploadRow) => state === 'pending' || state === 'uploading'

export const getDriveUploadQueue = () => uploadQueue.get()

export function subscribeDriveUploadQueue(listener: () => void): () => void {
  hearProgress()
  return uploadQueue.subscribe(listener).unsubscribe
}

/**
 * A file that is waiting or uploading keeps its row; any other starts anew at the end. Answers these
 * others.
 */
export function enqueueDriveUploads(paths: string[]): string[] {
  hearProgress()
  const rows = getDriveUploadQueue()
  const active = new Set(rows.filter(isActive).map((row) => row.path))
  const added = new Set(paths.filter((path) => !active.has(path)))
  if (added.size === 0) return []
  const addedRows = Array.from(added, (path): DriveUploadRow => {
    const name = baseName(path)
    const updatedAt = Date.now()
    return { path, name, state: 'pending', uploaded: 0, total: null, errorKey: null, updatedAt }
  })
  setUploadRows([...rows.filter((row) => !added.has(row.path)), ...addedRows])
  return Array.from(added)
}

export const markUploading = (path: string) => updateUploadRow(path, { state: 'uploading' })
export const markDone = (path: string) => updateUploadRow(path, { state: 'done', errorKey: null })
export const markFailed = (path: string, errorKey: DriveProblem) =>
  updateUploadRow(path, { state: 'failed', errorKey })
export const removeUpload = (path: string) =>
  setUploadRows(getDriveUploadQueue().filter((row) => row.path !== path))
export const clearDone = () => setUploadRows(getDriveUploadQueue().filter((row) => !isDone(row)))
export const clearFailed = () =>
  setUploadRows(getDriveUploadQueue().filter((row) => !isFailed(row)))
export const clearUploads = () => setUploadRows([])

/** Listens for the life of the page. */
function hearProgress() {
  if (hearsProgress) return
  hearsProgress = true
  onHostEvent('drive:upload-progress', ({ filePath, uploaded, total }) => {
    // The last one may arrive when the upload has already ended.
    const row = getDriveUploadQueue().find(({ path }) => path === filePath)
    if (row && isActive(row)) updateUploadRow(filePath, { state: 'uploading', uploaded, total })
  })
}

function updateUploadRow(path: string, changes: Partial<DriveUploadRow>) {
  const updated = { ...changes, updatedAt: Date.now() }
  setUploadRows(
    getDriveUploadQueue().map((row) => (row.path === path ? { ...row, ...updated } : row)),
  )
}

function setUploadRows(newRows: DriveUploadRow[]) {
  const rows = trimUploadRows(newRows)
  uploadQueue.set(rows)

  clearTimeout(pendingClear)
  if (!rows.some(isActive) && rows.some(isDone)) {
    pendingClear = setTimeout(clearDone, DRIVE_QUEUE_CLEAR_DELAY_MS)
  }
}

function trimUploadRows(list: DriveUploadRow[]) {
  const surplus = Math.max(0, list.length - DRIVE_QUEUE_LIMIT)
  const dropped = new Set(list.filter(isDone).slice(0, surplus))
  return list.filter((row) => !dropped.has(row))
}

export function summarizeDriveUploads(list: readonly DriveUploadRow[]): DriveUploadSummary {
  const sum = (numbers: number[]) => numbers.reduce((total, number) => total + number, 0)
  const count = (state: DriveUploadRow['state']) => list.filter((row) => row.state === state).length

  // A file whose size is not known yet counts as one of average size.
  const sizes = list.map((row) => row.total ?? 0).filter((size) => size > 0)
  const averageSize = sizes.length > 0 ? sum(sizes) / sizes.length : 0
  const sizeOf = (row: DriveUploadRow) => row.total || averageSize
  const all = sum(list.map(sizeOf))
  const sent = sum(list.map((row) => (isDone(row) ? sizeOf(row) : row.uploaded)))

  return {
    active: count('pending') + count('uploading'),
    done: count('done'),
    failed: count('failed'),
    percent: all > 0 ? Math.min(100, Math.round((100 * sent) / all)) : 0,
    total: list.length,
  }
}
