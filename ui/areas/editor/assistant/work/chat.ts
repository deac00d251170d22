import { type Atom, createAtom, type ReadonlyAtom } from '@xstate/store-react'
import type { AiCommand } from '../commands/aiCommands'
import { buildNarration } from '../hearing/buildNarration'
import type { AssistedEditor } from './assistedEditor'
import { reasonOf } from './requestAiAssist'

type Said =
  { role: 'user' | 'error'; text: string } | { role: 'ai'; applied: AiCommand[]; skipped: number }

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
export function makeEditChat({
  project,
  document,
  clock,
  edit,
  onOutcome,
}: AssistedEditor): EditChat {
  const entries = createAtom<AiChatEntry[]>([])
  const phase = createAtom<'idle' | 'listening' | 'thinking'>('idle')
  const message = createAtom('')
  let running = new AbortController()
  let lastId = 0

  const add = (said: Said) => {
    const id = ++lastId
    entries.set((all) => [...all, { ...said, id }].slice(-MOST_ENTRIES))
  }

  async function answer(request: string, signal: AbortSignal) {
    const { requestAiEdit, aiTimelineRows, applyAiCommands } = await import('./requestAiEdit')
    const rows = aiTimelineRows(document.get())
    const narration = await buildNarration(document.get(), project.dir, signal)
    signal.throwIfAborted()
    phase.set('thinking')
    const commands = await requestAiEdit(request, rows, narration, signal)
    signal.throwIfAborted()
    const result = applyAiCommands(document.get(), commands, clock.currentTime)
    edit(() => result.document)
    add({ role: 'ai', applied: result.applied, skipped: result.skipped })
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
        await answer(request, signal)
      } catch (error) {
        if (signal.aborted) return
        add({ role: 'error', text: reasonOf(error) })
      }
      onOutcome()
      phase.set('idle')
    },
    cancel() {
      running.abort()
      phase.set('idle')
    },
  }
}
