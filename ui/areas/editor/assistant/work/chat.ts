/*
 * Runs a chat in which the user's message becomes a request to a language model and the reply
 * becomes an edit of the document. Sending moves the phase from idle through listening, while the
 * narration is built, to thinking, while the model is asked, and back to idle. Requests, answers
 * and errors share one list of entries, which also supplies the context for later requests. A
 * request that changed nothing, failed or was cancelled returns to the message field unless the
 * user has typed something there.
 */
import { type Atom, createAtom, type ReadonlyAtom } from '@xstate/store-react'
import { i18n } from '../../../../i18n/i18n'
import type { AppliedCommand } from '../commands/applyAiCommands'
import { buildNarration } from '../hearing/buildNarration'
import type { AssistedEditor } from './assistedEditor'
import { reasonOf } from './requestAiAssist'

type Said =
  | { role: 'user' | 'error' | 'ai'; text: string }
  | { role: 'ai'; applied: AppliedCommand[]; skipped: number; words?: string }

export type AiChatEntry = Said & { id: number }

const MOST_ENTRIES = 20

export interface EditChat {
  entries: ReadonlyAtom<AiChatEntry[]>
  phase: ReadonlyAtom<'idle' | 'listening' | 'thinking'>
  /** What the user is writing. */
  message: Atom<string>
  send(): Promise<void>
  cancel(): void
}

/** The user says what to change, and the assistant does it. */
export function makeEditChat({ document, clock, edit, onOutcome }: AssistedEditor): EditChat {
  const entries = createAtom<AiChatEntry[]>([])
  const phase = createAtom<'idle' | 'listening' | 'thinking'>('idle')
  const message = createAtom('')
  let running = new AbortController()
  let lastId = 0

  const add = (said: Said) => {
    const id = ++lastId
    // Ids go on counting when old entries drop out, so none is given twice. The 21st entry pushes
    // out the first.
    entries.set((all) => [...all, { ...said, id }].slice(-MOST_ENTRIES))
  }

  /** What was answered, with its requests. */
  const earlier = () =>
    entries.get().flatMap((entry, index, all) => {
      const before = all[index - 1]
      // An answer belongs to the entry right before it. The oldest entry may be an answer whose
      // request has dropped out; it is passed over, as are requests without an answer.
      if (entry.role !== 'ai' || !before || !('text' in before)) return []
      return { request: before.text, answer: entry }
    })

  /** Whether anything was changed. */
  async function answer(request: string, signal: AbortSignal): Promise<boolean> {
    const { requestAiEdit, applyAiCommands } = await import('./requestAiEdit')
    const now = { document: document.get(), playheadSec: clock.currentTime, earlier: earlier() }
    const narration = await buildNarration(now.document, signal)
    // A cancelled request must stop here, or it would set the phase to thinking after cancel has
    // made it idle.
    signal.throwIfAborted()
    phase.set('thinking')
    const reply = await requestAiEdit({ request, narration, ...now }, signal)
    signal.throwIfAborted()
    if (reply.isCutOff) throw new Error(i18n.t('videoEditor.aiEdit.cutOff'))
    if (reply.commands.length === 0 && reply.words) {
      add({ role: 'ai', text: reply.words })
      return false
    }
    const { spokenClipIds } = narration
    const { playheadSec } = now
    // The document is read again, because it may have changed during the wait. The playhead and
    // the spoken clips stay those that the model was told about.
    const result = applyAiCommands(document.get(), reply.commands, { playheadSec, spokenClipIds })
    edit(() => result.document)
    add({ role: 'ai', applied: result.applied, skipped: result.skipped, words: reply.words })
    return result.applied.length > 0
  }

  /** The user may want to say it otherwise, unless they already do. */
  function giveBack(request: string) {
    if (!message.get().trim()) message.set(request)
  }

  function takeBack() {
    const last = entries.get().at(-1)
    if (last?.role !== 'user' || message.get().trim()) return
    message.set(last.text)
    entries.set((all) => all.slice(0, -1))
  }

  return {
    entries,
    phase,
    message,
    async send() {
      const request = message.get().trim()
      if (!request || phase.get() !== 'idle') return
      message.set('')
      add({ role: 'user', text: request })
      phase.set('listening')
      running = new AbortController()
      const { signal } = running
      try {
        if (!(await answer(request, signal))) giveBack(request)
      } catch (error) {
        // Cancel has already set the phase and taken the request back. Another request may be
        // running by now, so its phase must not be touched.
        if (signal.aborted) return
        add({ role: 'error', text: reasonOf(error) })
        giveBack(request)
      }
      onOutcome()
      phase.set('idle')
    },
    cancel() {
      if (phase.get() === 'idle') return
      running.abort()
      phase.set('idle')
      takeBack()
    },
  }
}
