import { z } from 'zod'
import { listOf, maybe, settings, text } from '../../../../common/checks'
import type { BySection, VoiceBatchBox } from './voiceBatch'

export const newBox = (): VoiceBatchBox => ({ id: crypto.randomUUID(), text: '' })

const boxes = listOf(z.object({ id: text, text, jobId: maybe(text) })).catch([])

/** What the user has written to have many voices made, as it is kept with the project. */
export const voiceBatchDraft = settings({
  mode: z.enum(['single', 'batch']).catch('single'),
  boxes: settings({ open: boxes, body: boxes, end: boxes }).transform(filled),
  /** The last batch, until the service has accepted it. */
  attempt: maybe(
    z.object({
      /** Tells whether the same is sent again. */
      signature: text,
      /** Of its jobs. The service makes no voice a second time for the same id. */
      ids: z.array(text),
    }),
  ),
})
export type VoiceBatchDraft = z.infer<typeof voiceBatchDraft>

/** Each section has at least one box to write in. */
export function filled({ open, body, end }: BySection<VoiceBatchBox[]>) {
  const orNew = (boxes: VoiceBatchBox[]) => (boxes.length > 0 ? boxes : [newBox()])
  return { open: orNew(open), body: orNew(body), end: orNew(end) }
}
