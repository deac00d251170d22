import { type Atom, createAtom, type ReadonlyAtom } from '@xstate/store-react'
import type { AiCopyKind } from '../../../../../common/assistant'
import { reportError } from '../../../../client/logging'
import { addText } from '../../document/overlays'
import { captionText } from '../captionText'
import type { AssistedEditor } from './assistedEditor'
import { reasonOf, requestAiAssist } from './requestAiAssist'

export interface CopyWriter {
  kind: Atom<AiCopyKind>
  /** What the user says of it. */
  prompt: Atom<string>
  /** What was written; the user may change it. */
  result: Atom<string>
  /** Why nothing was written. */
  problem: ReadonlyAtom<string | null>
  isWriting: ReadonlyAtom<boolean>
  write(): Promise<void>
  /** Puts the text into the video. */
  insert(): void
  cancel(): void
}

/** Writes texts that go with a video. */
export function makeCopyWriter({ clock, edit, onOutcome }: AssistedEditor): CopyWriter {
  const kind = createAtom<AiCopyKind>('caption')
  const prompt = createAtom('')
  const result = createAtom('')
  const problem = createAtom<string | null>(null)
  const isWriting = createAtom(false)
  let running = new AbortController()
  return {
    kind,
    prompt,
    result,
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
        result.set(await requestAiAssist(asked, signal))
      } catch (error) {
        if (signal.aborted) return
        reportError('editor_ai_assist_failed', error, { kind: asked.kind })
        problem.set(reasonOf(error))
      }
      onOutcome()
      isWriting.set(false)
    },
    insert() {
      const content = result.get().trim()
      if (!content) return
      const { text, offsetY } = captionText(content)
      edit(addText, clock.currentTime, text, offsetY)
    },
    cancel() {
      running.abort()
      isWriting.set(false)
    },
  }
}
