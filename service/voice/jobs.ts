import { HTTPException } from 'hono/http-exception'
import { UNLIMITED_THRESHOLD } from '../../common/online'
import type { Speak, Speech } from '../../common/speaker'
import type { VoiceJobRecord, VoiceKind } from '../../common/voice'
import type { VoiceFiles } from './voiceFiles'

export interface StoredVoiceJob extends VoiceJobRecord {
  /** What is still to be read. */
  speech?: Speech
  /** Names the file with the voice. */
  fileId?: string
}

type WaitingJob = StoredVoiceJob & Required<Pick<StoredVoiceJob, 'speech' | 'fileId'>>

export interface VoiceJobsState {
  /** The number of characters that the user may still have read. */
  voiceCredits: number
  /** The latest ones last. */
  voiceJobs: StoredVoiceJob[]
}

const MOST_KEPT = 500

const isWaiting = (job: StoredVoiceJob): job is WaitingJob => job.speech !== undefined

export type VoiceJobs = ReturnType<typeof createVoiceJobs>

/** Reads the texts of all users, one after the other. What a quit has interrupted is read anew. */
export function createVoiceJobs(
  state: { accounts: VoiceJobsState[] },
  files: VoiceFiles,
  speak: Speak,
) {
  const stopping = new AbortController()
  let isReading = false
  let reading = Promise.resolve()

  const waiting = () => state.accounts.flatMap(({ voiceJobs }) => voiceJobs).filter(isWaiting)

  function charge(account: VoiceJobsState, credits: number) {
    if (account.voiceCredits < UNLIMITED_THRESHOLD) account.voiceCredits -= credits
  }

  function update(fileId: string, change: Partial<StoredVoiceJob>) {
    const updatedAt = new Date().toISOString()
    const isMeant = (job: StoredVoiceJob) => job.fileId === fileId
    const account = state.accounts.find(({ voiceJobs }) => voiceJobs.some(isMeant))
    if (!account) return
    account.voiceJobs = account.voiceJobs.map((job) =>
      isMeant(job) ? { ...job, ...change, updatedAt } : job,
    )
    return account
  }

  async function read({ fileId, speech, charCount }: WaitingJob) {
    update(fileId, { status: 'processing' })
    const status = await speak(speech, stopping.signal)
      .then((voice) => files.write(fileId, voice))
      .then(
        () => 'completed' as const,
        () => 'failed' as const,
      )
    if (stopping.signal.aborted) return
    const account = update(fileId, { status, speech: undefined })
    if (!account) return files.remove(fileId) // it was taken back
    if (status === 'failed') charge(account, -charCount)
  }

  async function readAll() {
    isReading = true
    for (let [next] = waiting(); next && !stopping.signal.aborted; [next] = waiting()) {
      await read(next)
    }
    isReading = false
  }
  function start() {
    if (!isReading) reading = readAll()
  }
  start()

  return {
    /** What was asked for before is neither made nor paid again. Answers how to take it all back. */
    async add(account: VoiceJobsState, kind: VoiceKind, items: { id: string; speech: Speech }[]) {
      const known = new Set(account.voiceJobs.map(({ id }) => id))
      const fresh = items.filter(({ id }) => !known.has(id) && known.add(id))
      const price = fresh.reduce((sum, { speech }) => sum + speech.text.length, 0)
      if (price > account.voiceCredits) {
        throw new HTTPException(402, { message: 'Insufficient credits' })
      }
      charge(account, price)
      const now = new Date().toISOString()
      const jobs = fresh.map(
        ({ id, speech }): WaitingJob => ({
          id,
          kind,
          status: 'queued',
          charCount: speech.text.length,
          createdAt: now,
          updatedAt: now,
          speech,
          fileId: crypto.randomUUID(),
        }),
      )
      const all = [...account.voiceJobs, ...jobs]
      const old = all.slice(0, -MOST_KEPT).filter((job) => !isWaiting(job))
      account.voiceJobs = all.filter((job) => !old.includes(job))
      start()
      for (const { fileId } of old) if (fileId) await files.remove(fileId)
      return () => {
        const taken = account.voiceJobs.filter(({ id }) => fresh.some((item) => item.id === id))
        account.voiceJobs = account.voiceJobs.filter((job) => !taken.includes(job))
        for (const { status, charCount } of taken) {
          if (status !== 'failed') charge(account, -charCount)
        }
      }
    },

    /** Its place among all that are still to be read. */
    positionOf: (id: string) => waiting().findIndex((job) => job.id === id) + 1 || undefined,

    /** Ends before the text does, which is then read at the next start. */
    async stop() {
      stopping.abort()
      await reading
    },
  }
}
