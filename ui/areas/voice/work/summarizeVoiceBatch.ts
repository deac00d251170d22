/*
 * Works out where a voice batch stands from its boxes and the project's jobs, without changing
 * either. Boxes are matched with their jobs and voices section by section, then flattened for the
 * totals, so both views rest on the same lists. A box can count twice: with a voice from before
 * and as pending again, which is what `redone` tells.
 */
import { boxJob, boxVoice, isBoxPending } from './boxJob'
import type { BySection, VoiceBatchBox, VoiceBatchSummary } from './voiceBatch'
import { bySection, jobIdsOf } from './voiceBatchDraft'
import {
  isActiveVoiceJob,
  isToFetch,
  VOICE_SECTIONS,
  type VoiceJob,
  voiceFileName,
} from './voiceJob'

/**
 * Counts UTF-16 units, spaces included: "xin chào" is 8.
 */
export const charsIn = (items: { text: string }[]): number =>
  items.reduce((sum, { text }) => sum + text.length, 0)

export function summarizeVoiceBatch(
  boxes: BySection<VoiceBatchBox[]>,
  jobs: VoiceJob[],
): VoiceBatchSummary {
  const pendingIn = bySection((section) =>
    boxes[section]
      .filter((box) => isBoxPending(box, jobs))
      .map((box) => ({ section, boxId: box.id, text: box.text.trim() })),
  )
  // The order matters: nextAttempt puts this list into its signature, so another order would look
  // like another attempt and get new ids.
  const pending = VOICE_SECTIONS.flatMap((section) => pendingIn[section])
  // A box without a job adds nothing here, so `started` may be shorter than the boxes.
  const jobsIn = bySection((section) => boxes[section].flatMap((box) => boxJob(box, jobs) ?? []))
  const started = VOICE_SECTIONS.flatMap((section) => jobsIn[section])
  const done = started.filter(({ status }) => status === 'completed')
  const saving = done.filter(isToFetch)
  const voicesIn = bySection((section) =>
    boxes[section].flatMap((box) => {
      const voice = boxVoice(box, jobs)
      return voice ? { box, voice } : []
    }),
  )
  const voices = VOICE_SECTIONS.flatMap((section) => voicesIn[section])
  return {
    pending,
    pendingBySection: bySection((section) => pendingIn[section].length),
    credits: charsIn(pending),
    redone: voices.filter(({ box }) => isBoxPending(box, jobs)).length,
    started: started.length,
    running: started.filter(isActiveVoiceJob).length,
    done: done.length,
    failed: started.filter(({ status }) => status === 'failed').length,
    saving: saving.length,
    saveFailed: saving.filter(({ downloadFailed }) => downloadFailed).length,
    expired: done.filter(({ localPath, downloadExpired }) => !localPath && downloadExpired).length,
    spent: done.reduce((sum, { charCount }) => sum + charCount, 0),
    readyPaths: bySection((section) => voicesIn[section].map(({ voice }) => voice.localPath)),
    earlierFiles: Object.fromEntries(
      voices.map(({ box, voice }) => {
        // The voice in use is left out, so its path leads just to the file names of the box's
        // other jobs.
        const others = jobIdsOf(box).filter((id) => id !== voice.id)
        return [voice.localPath, others.map(voiceFileName)]
      }),
    ),
  }
}
