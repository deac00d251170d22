import { setTimeout } from 'node:timers/promises'
import { z } from 'zod'
import { maybe, number, text } from '../../../common/checks'
import { parseJsonOrNull } from '../../../common/parseJsonOrNull'
import { log } from '../../lib/log'
import { startDialogue } from '../../lib/programs/dialogue'
import { isRunning } from '../../lib/scratch'
import { TikTokError } from './errors'
import {
  type SidecarEvent,
  type SidecarMethods,
  type SidecarRequest,
  sidecarEvent,
} from './protocol'

export interface SidecarCommand {
  command: string
  args: string[]
}

export type Sidecar = ReturnType<typeof startSidecar>

/** Whatever the browser still has to write when it ends. */
const LONGEST_CLOSE_MS = 15_000
const LONGEST_KILL_MS = 1000
const LONGEST_BROWSER_END_MS = 5000

const answerForm = z.object({
  id: number,
  ok: z.unknown().optional(),
  result: z.unknown().optional(),
  error: z
    .object({
      name: text.min(1).catch('TikTokSidecarError'),
      message: text.catch(''),
      reason: maybe(text),
    })
    .catch({ name: 'TikTokSidecarError', message: '' }),
})

interface Waiting {
  resolve: (result: never) => void
  reject: (error: Error) => void
}

/** Starts the program that opens one browser. It is asked for anything in any order, and used once. */
export function startSidecar({ command, args }: SidecarCommand, env: NodeJS.ProcessEnv) {
  let onEvent = (_event: SidecarEvent) => {}
  const waiting = new Map<number, Waiting>()
  let lastId = 0
  let browserPid: number | null = null
  let end: string | undefined
  let hasEnded = () => {}
  const ended = new Promise<void>((resolve) => {
    hasEnded = resolve
  })

  const dialogue = startDialogue(command, args, {
    env,
    onLine(line) {
      const said = parseJsonOrNull(line)
      const answer = answerForm.safeParse(said)
      const event = sidecarEvent.safeParse(said)
      if (event.success) onEvent(event.data)
      else if (answer.success) settle(answer.data)
      else log.warn('[tiktok:sidecar] said what nobody understands', line.slice(0, 200))
    },
    onStderr: (chunk) => log.info('[tiktok:sidecar]', chunk.trimEnd()),
    onEnd(reason) {
      end = reason
      if (waiting.size > 0) log.warn(`[tiktok:sidecar] ${reason}`)
      for (const { reject } of waiting.values()) reject(lost())
      waiting.clear()
      hasEnded()
    },
  })

  const lost = () => new TikTokError('TikTokBrowserClosed', `The sidecar is gone: ${end}`)

  function settle({ id, ok, result, error }: z.infer<typeof answerForm>) {
    const call = waiting.get(id)
    waiting.delete(id)
    if (ok === true) call?.resolve(result as never)
    else call?.reject(Object.assign(new Error(error.message), error))
  }

  /** Takes as long as the sidecar does, which gives up by itself. */
  function call<Method extends keyof SidecarMethods>(
    method: Method,
    ...[params]: Parameters<SidecarMethods[Method]>
  ) {
    return new Promise<ReturnType<SidecarMethods[Method]>>((resolve, reject) => {
      if (end !== undefined) return reject(lost())
      const id = ++lastId
      waiting.set(id, { resolve, reject })
      dialogue.say(JSON.stringify({ id, method, params: params ?? {} } satisfies SidecarRequest))
    })
  }

  return {
    call,
    /** Hears what the sidecar tells unasked. */
    listen(listener: typeof onEvent) {
      onEvent = listener
    },
    kill: dialogue.kill,
    async launch(params: Parameters<SidecarMethods['launch']>[0]) {
      const { pid } = await call('launch', params)
      if (typeof pid === 'number' && pid > 0) browserPid = pid
    },
    /** Ends the browser first, which writes the sign-in to the disk as it ends. */
    async close() {
      const closed = () => {
        browserPid = null // the system may give the number to another process
      }
      call('close').then(closed, () => {})
      await Promise.race([ended, setTimeout(LONGEST_CLOSE_MS, null, { ref: false })])
      dialogue.kill()
      await Promise.race([ended, setTimeout(LONGEST_KILL_MS, null, { ref: false })])
      if (browserPid !== null) await endBrowser(browserPid)
    },
  }
}

/** Without its sidecar, the browser ends by itself. Only one that hangs is killed. */
async function endBrowser(pid: number) {
  const giveUpAt = Date.now() + LONGEST_BROWSER_END_MS
  while (isRunning(pid)) {
    if (Date.now() > giveUpAt) return killBrowser(pid)
    await setTimeout(50)
  }
}

function killBrowser(pid: number) {
  log.warn('[tiktok:sidecar] the browser hangs and is killed')
  try {
    process.kill(pid, 'SIGKILL')
  } catch {} // it has just ended
}
