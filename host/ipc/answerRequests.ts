import { z } from 'zod'
import { type AnyChannelName, type Channel, channels } from '../../common/channels'
import type { Answer } from '../../common/peer'
import type { Registry } from '../commands/room'
import { InvalidInputError } from '../lib/errors'
import { log } from '../lib/log'

const table: Record<string, Channel | undefined> = channels

/** Answers requests from the registry once their arguments have the form that the table gives. */
export function answerRequests(registry: Registry) {
  const running = new Set<Promise<unknown>>()

  async function work(name: string, args: unknown[]) {
    const channel = Object.hasOwn(table, name) ? table[name] : undefined
    if (!channel) throw new Error(`Unknown channel: ${name}`)
    const handler = registry[name as AnyChannelName] as (...args: unknown[]) => unknown
    // Arguments go on as they came: a record may hold more than the table names.
    const given = channel.args.map((_, index) => args[index])
    const checked = z.tuple(channel.args as [z.ZodType]).safeParse(given)
    if (!checked.success) {
      throw new InvalidInputError({ message: `${name}: ${z.prettifyError(checked.error)}` })
    }
    return handler(...given)
  }

  const answer: Answer = (name, args) => {
    const request = work(name, args)
      .catch((error) => {
        log.error(`[${name}] failed`, error)
        throw error
      })
      .finally(() => running.delete(request))
    running.add(request)
    return request
  }
  /** Resolves when no request of this moment runs any more. */
  const settled = () => Promise.allSettled(running)
  return { answer, settled }
}
