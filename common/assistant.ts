import { z } from 'zod'
import { flag, text } from './checks'

/** What the assistant writes, in the order in which it is offered. */
export const AI_COPY_KINDS = ['caption', 'hook', 'hashtags', 'script', 'ideas', 'rewrite'] as const

export type AiCopyKind = (typeof AI_COPY_KINDS)[number]

export const aiAssistRequest = z.object({ kind: z.enum([...AI_COPY_KINDS, 'edit']), prompt: text })

export type AiAssistRequest = z.infer<typeof aiAssistRequest>

/** For `edit`, the content holds a JSON array of commands. */
export const aiAssistResponse = z.object({ content: text })

/** What the service says of its assistant before anything is asked. */
export const aiAssistant = z.object({
  /** Whether a few rules and simple drafts take the place of a language model. */
  standIn: flag,
})

/** A good answer may take two minutes. */
export const LONGEST_ANSWER_MS = 150_000
