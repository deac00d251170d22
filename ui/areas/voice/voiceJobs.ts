import { useCallback, useSyncExternalStore } from 'react'
import { parseJsonOrNull } from '../../../common/parseJsonOrNull'
import type { VoiceJobRecord } from '../../../common/voice'
import { logError } from '../../client/logging'
import { hasFields } from '../../kit/hasFields'
import { createMemoCache } from '../../kit/memoCache'
import { remember } from '../../kit/remember'

/** The sections of a video that voices are made for, in playing order. */
export const VOICE_SECTIONS = ['open', 'body', 'end'] as const

/** A voice that the project has had made, with what only this computer knows of it. */
export interface VoiceJob extends VoiceJobRecord {
  /** What is read. */
  text?: string
  /** Of a batch only. */
  section?: (typeof VOICE_SECTIONS)[number]
  /** When the service last told of it, as an ISO date. */
  polledAt?: string
  /** The finished file; absent until it is downloaded. */
  localPath?: string
  /** The last download failed, but another may succeed. */
  downloadFailed?: boolean
  /** The service no longer has the file. */
  downloadExpired?: boolean
}

const JOBS = 'quorvane:voice-jobs:'
const DELETED = 'quorvane:voice-jobs-deleted:'
const CHANGED = 'quorvane:voice-jobs-changed'
const MOST_JOBS = 100
const MOST_DELETED = 300
/** While their project is open, the service is asked for its jobs every few seconds. */
const UNWATCHED_AFTER_MS = 60_000

/** What a full storage didn't take lasts until the application ends. */
const unstored = new Map<string, string>()

function storedList(key: string): unknown[] {
  const list = parseJsonOrNull(unstored.get(key) ?? localStorage.getItem(key) ?? '')
  return Array.isArray(list) ? list : []
}

function store(key: string, list: unknown[]) {
  const text = JSON.stringify(list)
  unstored.delete(key)
  if (remember(key, text)) return
  unstored.set(key, text)
  logError(`[voice-jobs] the storage is full; ${key} lasts until the application ends`)
}

/** Also checks what the service answers. */
export const isVoiceJob = (value: unknown): value is VoiceJob =>
  hasFields(value, {
    id: 'string',
    charCount: 'number',
    createdAt: 'string',
    updatedAt: 'string',
  }) &&
  ['clone', 'design'].includes((value as VoiceJob).kind) &&
  ['queued', 'processing', 'completed', 'failed'].includes((value as VoiceJob).status)

const storedJobs = (key: string) => storedList(key).filter(isVoiceJob)

const jobsCache = createMemoCache((projectId: string) => storedJobs(JOBS + projectId))

/** The latest first. The same list until the next change. */
export const readVoiceJobs = (projectId: string): VoiceJob[] => jobsCache.read(projectId)

function writeVoiceJobs(projectId: string, jobs: VoiceJob[]) {
  store(JOBS + projectId, jobs.slice(0, MOST_JOBS))
  jobsCache.invalidate(projectId)
  dispatchEvent(new CustomEvent(CHANGED, { detail: { projectId } }))
  return readVoiceJobs(projectId)
}

/**
 * Changes the given fields of a job, or adds a whole new one. What comes late doesn't bring back a
 * job that the user has deleted.
 */
export function upsertVoiceJob(
  projectId: string,
  job: Partial<VoiceJob> & Pick<VoiceJob, 'id'>,
): VoiceJob[] {
  const jobs = readVoiceJobs(projectId)
  if (jobs.some(({ id }) => id === job.id)) {
    return writeVoiceJobs(
      projectId,
      jobs.map((old) => (old.id === job.id ? { ...old, ...job } : old)),
    )
  }
  if (!isVoiceJob(job) || storedList(DELETED + projectId).includes(job.id)) return jobs
  return writeVoiceJobs(projectId, [job, ...jobs])
}

export const removeVoiceJob = (projectId: string, id: string): void =>
  removeVoiceJobs(projectId, new Set([id]))

export function removeVoiceJobs(projectId: string, ids: ReadonlySet<string>): void {
  if (ids.size === 0) return
  const deleted = new Set([...ids, ...storedList(DELETED + projectId)])
  store(DELETED + projectId, [...deleted].slice(0, MOST_DELETED))
  writeVoiceJobs(
    projectId,
    readVoiceJobs(projectId).filter(({ id }) => !ids.has(id)),
  )
}

/** Hears of every change to the project's jobs until the returned function is called. */
export function subscribeVoiceJobs(projectId: string, listener: () => void): () => void {
  const onChange = (event: Event) => {
    if ((event as CustomEvent).detail?.projectId === projectId) listener()
  }
  addEventListener(CHANGED, onChange)
  return () => removeEventListener(CHANGED, onChange)
}

export const isActiveVoiceJob = ({ status }: VoiceJob): boolean =>
  status === 'queued' || status === 'processing'

/** Whether a voice is being made that the application waits for. */
export function hasActiveVoiceJobsAnywhere(): boolean {
  const isWatched = ({ polledAt, updatedAt }: VoiceJob) =>
    Date.now() - Date.parse(polledAt ?? updatedAt) < UNWATCHED_AFTER_MS
  return [...Object.keys(localStorage), ...unstored.keys()]
    .filter((key) => key.startsWith(JOBS))
    .some((key) => storedJobs(key).some((job) => isActiveVoiceJob(job) && isWatched(job)))
}

function useStoredVoiceJobs(projectId: string) {
  const subscribe = useCallback(
    (listener: () => void) => subscribeVoiceJobs(projectId, listener),
    [projectId],
  )
  return useSyncExternalStore(subscribe, () => readVoiceJobs(projectId))
}

export const useHasActiveVoiceJobs = (projectId: string): boolean =>
  useStoredVoiceJobs(projectId).some(isActiveVoiceJob)

/** A voice that lies in the project's folder. */
export type VoiceFile = VoiceJob & { localPath: string }

export const useFinishedVoiceFiles = (projectId: string): VoiceFile[] =>
  useStoredVoiceJobs(projectId).filter((job): job is VoiceFile => Boolean(job.localPath))
