import { z } from 'zod'
import { listOf, maybe, settings, text } from '../../../../common/checks'
import type { BySection, VoiceBatchBox, VoiceSection } from './voiceBatch'
import { recording, VOICE_SECTIONS } from './voiceJob'

export const bySection = <Value>(valueFor: (section: VoiceSection) => Value): BySection<Value> => ({
  open: valueFor('open'),
  body: valueFor('body'),
  end: valueFor('end'),
})

/** Of all voices that were made from a box, the latest last. */
export const jobIdsOf = ({ jobId, earlierJobIds = [] }: VoiceBatchBox): string[] =>
  jobId ? [...earlierJobIds, jobId] : earlierJobIds

/** Its next voice takes the place of the one that it has. */
export const withoutVoice = ({ jobId, ...box }: VoiceBatchBox): VoiceBatchBox => ({
  ...box,
  earlierJobIds: jobIdsOf({ ...box, jobId }),
})

export const newBox = (): VoiceBatchBox => ({ id: crypto.randomUUID(), text: '' })

/** Each section has at least one box to write in. */
const orNew = (boxes: VoiceBatchBox[]) => (boxes.length > 0 ? boxes : [newBox()])

const boxes = listOf(
  z.object({ id: text, text, jobId: maybe(text), earlierJobIds: maybe(z.array(text)) }),
)
  .catch([])
  .transform(orNew)

/** What the user has written to have many voices made, as it is kept with the project. */
export const voiceBatchDraft = settings({
  mode: z.enum(['single', 'batch']).catch('single'),
  boxes: settings(bySection(() => boxes)),
  /** The last batch that was sent, until the service has accepted it. */
  attempt: maybe(
    z.object({
      /** Tells whether the same is sent again. */
      signature: text,
      /** The service makes no second voice for the same id. */
      items: z.array(z.object({ id: text, section: z.enum(VOICE_SECTIONS), boxId: text, text })),
      recording: maybe(recording),
    }),
  ),
})
export type VoiceBatchDraft = z.infer<typeof voiceBatchDraft>

export const changeBoxes = (
  draft: VoiceBatchDraft,
  change: (boxes: VoiceBatchBox[], section: VoiceSection) => VoiceBatchBox[],
): VoiceBatchDraft => ({
  ...draft,
  boxes: bySection((section) => orNew(change(draft.boxes[section], section))),
})
