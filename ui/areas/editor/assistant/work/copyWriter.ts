/*
 * Holds the state of a form that has a model write a text and puts lines of it into the video.
 * Writing takes the kind and prompt as they are at the start, and then fills either the result or
 * the problem. Inserting is a separate step that edits the document at the playhead.
 */
import { type Atom, createAtom, type ReadonlyAtom } from '@xstate/store-react'
import type { AiCopyKind } from '../../../../../common/assistant'
import { reportError } from '../../../../client/logging'
import type { PlacedText } from '../../presets/texts'
import type { AssistedEditor } from './assistedEditor'
import { takeOffer } from './copyOffers'
import { reasonOf, requestAiAssist } from './requestAiAssist'

export interface CopyWriter {
  kind: Atom<AiCopyKind>
  /** What the user says of it. */
  prompt: Atom<string>
  /** What was written; the user may change it. */
  result: Atom<string>
  /** What that is. */
  resultKind: ReadonlyAtom<AiCopyKind>
  /** Why nothing was written. */
  problem: ReadonlyAtom<string | null>
  isWriting: ReadonlyAtom<boolean>
  write(): Promise<void>
  /** Puts one of these texts into the video. */
  insert(offer: PlacedText, offers: PlacedText[]): void
  cancel(): void
}

/** Writes texts that go with a video. */
export function makeCopyWriter({ clock, edit, onOutcome }: AssistedEditor): CopyWriter {
  const kind = createAtom<AiCopyKind>('caption')
  const prompt = createAtom('')
  const result = createAtom('')
  // Kept apart from the chosen kind, which the user can change while the older result is still
  // shown. Both result fields keep their values when a request fails.
  const resultKind = createAtom(kind.get())
  const problem = createAtom<string | null>(null)
  const isWriting = createAtom(false)
  let running = new AbortController()
  return {
    kind,
    prompt,
    result,
    resultKind,
    problem,
    isWriting,
    async write() {
      const asked = { kind: kind.get(), prompt: prompt.get().trim() }
      if (!asked.prompt || isWriting.get()) return
      isWriting.set(true)
      problem.set(null)
      running = new AbortController()
      const { signal } = running
      try {
        const written = await requestAiAssist(asked, signal)
        resultKind.set(asked.kind)
        result.set(written)
      } catch (error) {
        // Cancel has already ended the writing state, and a newer request may have set it again,
        // so nothing is reported or reset here.
        if (signal.aborted) return
        reportError('editor_ai_assist_failed', error, { kind: asked.kind })
        problem.set(reasonOf(error))
      }
      onOutcome()
      isWriting.set(false)
    },
    // The other offers go along so that a text from the same set, already shown at this time, is
    // replaced rather than joined by a second one.
    insert: (offer, offers) => edit(takeOffer, clock.currentTime, offer, offers),
    cancel() {
      running.abort()
      isWriting.set(false)
    },
  }
}
