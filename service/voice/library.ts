/*
 * Keeps the recordings of a user and the voices that are made from them. startUpload notes a
 * random key and answers where to send the file; sizeOfRecording later checks that the key is the
 * user's and that something has arrived. Saving a voice moves its key from voiceUploads to
 * voiceLibrary, and from then on the file lasts as long as the voice and not just for a day.
 */
import { type Context, Hono } from 'hono'
import { HTTPException } from 'hono/http-exception'
import { z } from 'zod'
import { number, text } from '../../common/checks'
import { type CloudVoiceRecord, LONGEST_REF_TEXT, LONGEST_VOICE_NAME } from '../../common/voice'
import { bodyOf } from '../body'
import { asNow, type SignedIn } from '../session'
import type { VoiceFiles } from './voiceFiles'

/**
 * The preview link is made for each answer, so it is not kept.
 */
type KeptVoice = Omit<CloudVoiceRecord, 'previewUrl'>

export interface VoiceLibraryState {
  /** The recordings that belong to no voice of the library. */
  voiceUploads: {
    id: string
    /** Milliseconds since the epoch. */
    startedAt: number
  }[]
  /** The latest ones first. */
  voiceLibrary: KeptVoice[]
}

/**
 * No timer watches this: old recordings go when the same user starts another upload.
 */
const KEPT_MS = 24 * 3600_000

/** Answers where to send a recording, and how it is called from then on. */
export async function startUpload(
  account: VoiceLibraryState,
  files: VoiceFiles,
  contentType?: string,
) {
  const now = Date.now()
  const old = account.voiceUploads.filter(({ startedAt }) => startedAt + KEPT_MS < now)
  const key = crypto.randomUUID()
  // Set before the first await, so requests that come during the removals already find the new key
  // and none of the old ones.
  account.voiceUploads = [
    ...account.voiceUploads.filter((upload) => !old.includes(upload)),
    { id: key, startedAt: now },
  ]
  for (const { id } of old) await files.remove(id)
  return { key, uploadUrl: await files.uploadUrl(key, contentType), contentType }
}

/** The size of a recording that this user has sent, by the key that it got. */
export async function sizeOfRecording(
  { voiceUploads, voiceLibrary }: VoiceLibraryState,
  files: VoiceFiles,
  key: string,
) {
  // Keys of kept voices count too, so their recordings can be used again and again.
  const isOwn =
    voiceUploads.some(({ id }) => id === key) ||
    voiceLibrary.some(({ refAudioKey }) => refAudioKey === key)
  // A key of somebody else gets the same answer as a recording that never arrived.
  const size = isOwn ? await files.size(key) : 0
  if (!size) throw new HTTPException(400, { message: 'No such recording.' })
  return size
}

const name = text.trim().min(1).max(LONGEST_VOICE_NAME)
const newVoice = z.object({
  name,
  refAudioKey: text,
  refText: text.max(LONGEST_REF_TEXT),
  durationSeconds: number,
})

/** The voices that a user keeps. */
export function library(files: VoiceFiles) {
  const shown = (c: Context, voice: KeptVoice): CloudVoiceRecord => ({
    ...voice,
    previewUrl: files.previewUrl(c, voice.refAudioKey),
  })

  return new Hono<SignedIn<VoiceLibraryState>>()
    .get('/', (c) => {
      const { voiceLibrary } = c.var.account
      const bytes = voiceLibrary.reduce((sum, { sizeBytes }) => sum + sizeBytes, 0)
      return c.json({
        voices: voiceLibrary.map((voice) => shown(c, voice)),
        usage: { voices: voiceLibrary.length, bytes },
      })
    })
    .post('/uploads/presign', async (c) => {
      const { contentType } = await bodyOf(c, z.object({ filename: text, contentType: text }))
      return c.json(await startUpload(c.var.account, files, contentType))
    })
    .post('/', async (c) => {
      const { account } = c.var
      const asked = await bodyOf(c, newVoice)
      // Throws before anything has changed. The size is taken from the stored file, not from the
      // request.
      const sizeBytes = await sizeOfRecording(account, files, asked.refAudioKey)
      const createdAt = new Date().toISOString()
      const voice = { id: crypto.randomUUID(), ...asked, createdAt, sizeBytes }
      account.voiceLibrary = [voice, ...account.voiceLibrary]
      // If the key stayed here, an upload started more than a day later would remove the recording
      // of the voice.
      account.voiceUploads = account.voiceUploads.filter(({ id }) => id !== asked.refAudioKey)
      // Makes the recording a loose upload again, with a new start time, so that the user has
      // another day to save it.
      c.var.ifNotKept(() => {
        account.voiceLibrary = account.voiceLibrary.filter((other) => other !== voice)
        const upload = { id: asked.refAudioKey, startedAt: Date.now() }
        account.voiceUploads = [...account.voiceUploads, upload]
      })
      return c.json(shown(c, voice))
    })
    .patch('/:id', async (c) => {
      const change = await bodyOf(c, z.object({ name }))
      const { account } = c.var
      c.var.ifNotKept(asNow(account, 'voiceLibrary'))
      // An unknown id changes no voice and still answers with success.
      account.voiceLibrary = account.voiceLibrary.map((voice) =>
        voice.id === c.req.param('id') ? { ...voice, ...change } : voice,
      )
      return c.json({})
    })
    .delete('/:id', async (c) => {
      const { account } = c.var
      const removed = account.voiceLibrary.find(({ id }) => id === c.req.param('id'))
      account.voiceLibrary = account.voiceLibrary.filter((voice) => voice !== removed)
      // The voice has left the list by now, so nobody is shown one whose recording is just being
      // removed.
      if (removed) await files.remove(removed.refAudioKey)
      return c.json({})
    })
}
