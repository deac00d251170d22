/*
 * Answers the voice routes without making any speech: texts are checked against the balance and
 * recorded as failed jobs. All state is in the signed-in account, where addJobs is the only one to
 * change anything. A client gets or chooses the id of a job and then asks for its outcome by that
 * id.
 */
import { Hono } from 'hono'
import { HTTPException } from 'hono/http-exception'
import { z } from 'zod'
import { text } from '../common/checks'
import type { VoiceJobRecord, VoiceKind, VoiceTemplate } from '../common/voice'
import { bodyOf } from './body'
import type { SignedIn } from './session'

export interface VoiceState {
  /** The number of characters that the user may still have read. */
  voiceCredits: number
  voiceTemplates: VoiceTemplate[]
  /** The latest ones last. */
  voiceJobs: VoiceJobRecord[]
}

/**
 * Counts for each account. The oldest jobs drop out first, and asking for them then gives 404.
 */
const MOST_KEPT = 500

const batch = z.object({
  kind: z.enum(['clone', 'design']),
  items: z.array(z.object({ id: text, text })),
})

/** Nothing here can speak yet: every job fails at once, and costs nothing. */
function addJobs(account: VoiceState, kind: VoiceKind, items: { id: string; text: string }[]) {
  // One credit for each UTF-16 unit, summed over the batch, so it is taken or refused as a whole:
  // "xin" and "hi" need a balance of 5.
  const price = items.reduce((sum, item) => sum + item.text.length, 0)
  if (price > account.voiceCredits) {
    throw new HTTPException(402, { message: 'Insufficient credits' })
  }
  const now = new Date().toISOString()
  const jobs = items.map(
    (item): VoiceJobRecord => ({
      id: item.id,
      kind,
      status: 'failed',
      charCount: item.text.length,
      createdAt: now,
      updatedAt: now,
      errorMessage: 'Phiên bản này chưa tạo được giọng đọc.',
    }),
  )
  account.voiceJobs = [...account.voiceJobs, ...jobs].slice(-MOST_KEPT)
}

export const voice = new Hono<SignedIn<VoiceState>>()
  .get('/credits', (c) => c.json({ balance: c.var.account.voiceCredits }))
  .get('/templates', (c) => c.json({ templates: c.var.account.voiceTemplates }))
  .post('/uploads/presign', () => {
    throw new HTTPException(501, { message: 'This service keeps no recordings yet.' })
  })
  .post('/:kind{clone|design}', async (c) => {
    const item = { id: crypto.randomUUID(), ...(await bodyOf(c, z.object({ text }))) }
    // The pattern of the route lets only these two words through, which is why the cast holds and
    // "batch" reaches its own route.
    addJobs(c.var.account, c.req.param('kind') as VoiceKind, [item])
    return c.json({ jobId: item.id })
  })
  .post('/batch', async (c) => {
    const { kind, items } = await bodyOf(c, batch)
    addJobs(c.var.account, kind, items)
    return c.json({})
  })
  .get('/jobs/:id', (c) => {
    const job = c.var.account.voiceJobs.find(({ id }) => id === c.req.param('id'))
    return job ? c.json(job) : c.notFound()
  })
