import { z } from 'zod'
import { LONGEST_ANSWER_MS } from '../../common/assistant'
import { maybe, text } from '../../common/checks'
import { parseJsonOrNull } from '../../common/parseJsonOrNull'

export interface LanguageModelSettings {
  /** Its server speaks the usual chat completions, below an address such as https://example.com/v1. */
  address: string
  key?: string
  /** Which one, where a server has several. */
  model?: string
}

export interface ChatMessage {
  role: 'system' | 'user'
  content: string
}

/** Answers texts on a computer that may be anybody's. */
export interface LanguageModel {
  /** Whom the texts are sent to. */
  host: string
  /** Fails with a `ModelError`. */
  ask(messages: ChatMessage[], signal: AbortSignal): Promise<string>
}

/** `unreadable`: something else answers at its address. `cutOff`: it wrote more than it is allowed to. */
export type ModelProblem =
  'wrongKey' | 'busy' | 'slow' | 'refused' | 'unreachable' | 'unreadable' | 'silent' | 'cutOff'

/** Has nothing of the server's answer, which may repeat the key. */
export class ModelError extends Error {
  override readonly name = 'ModelError'
  readonly problem: ModelProblem
  readonly status: number | undefined

  constructor(problem: ModelProblem, status?: number) {
    super(`The language model gave no answer: ${problem} ${status ?? ''}`.trim())
    this.problem = problem
    this.status = status
  }
}

const completion = z.object({
  choices: z.tuple(
    [z.object({ message: z.object({ content: text.nullish() }), finish_reason: maybe(text) })],
    z.unknown(),
  ),
})

const PROBLEMS: Record<number, ModelProblem> = { 401: 'wrongKey', 403: 'wrongKey', 429: 'busy' }

/** What a model thinks before it answers may come along. */
const LONGEST_ANSWER_CHARS = 2 ** 22

/** The rest of a longer answer is left out, so that it can't be read. An endless one would fill the memory. */
async function textOf({ body }: Response) {
  let answer = ''
  for await (const part of body?.pipeThrough(new TextDecoderStream()) ?? []) {
    answer += part
    if (answer.length > LONGEST_ANSWER_CHARS) break
  }
  return answer
}

const hostOf = (address: string) => (URL.canParse(address) && new URL(address).host) || address

export function makeLanguageModel({ address, key, model }: LanguageModelSettings): LanguageModel {
  return {
    host: hostOf(address),
    async ask(messages, signal) {
      const timeout = AbortSignal.timeout(LONGEST_ANSWER_MS)
      const unanswered = () => {
        throw new ModelError(timeout.aborted ? 'slow' : 'unreachable')
      }
      const response = await fetch(`${address.replace(/\/+$/, '')}/chat/completions`, {
        method: 'POST',
        headers: {
          'Content-Type': 'application/json',
          ...(key && { Authorization: `Bearer ${key}` }),
        },
        body: JSON.stringify({ model, messages }),
        signal: AbortSignal.any([signal, timeout]),
      }).catch(unanswered)
      const { ok, status } = response
      if (!ok) throw new ModelError(PROBLEMS[status] ?? 'refused', status)
      const answer = completion.safeParse(parseJsonOrNull(await textOf(response).catch(unanswered)))
      if (!answer.success) throw new ModelError('unreadable')
      const [{ message, finish_reason }] = answer.data.choices
      if (finish_reason === 'length') throw new ModelError('cutOff') // the rest may be what matters
      if (!message.content?.trim()) throw new ModelError('silent')
      return message.content
    },
  }
}
