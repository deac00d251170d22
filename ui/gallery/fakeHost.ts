import type { Bridge } from '../../common/bridge'
import type { HostEvents } from '../../common/events'
import { projects } from './sampleData'

/** What the host would answer. Anything else rejects, as a channel does that isn't built. */
const answers: Record<string, (...args: unknown[]) => unknown> = {
  list_projects: () => projects,
  'draft:load': () => null,
  'draft:save': () => undefined,
  'telemetry:error': () => undefined,
}

const hostEvents = new EventTarget()

export const sendHostEvent = <Event extends keyof HostEvents>(
  event: Event,
  payload: HostEvents[Event],
) => hostEvents.dispatchEvent(new CustomEvent(event, { detail: payload }))

const host = {
  invoke: async (channel: string, ...args: unknown[]) => {
    const answer = answers[channel]
    if (!answer) throw new Error(`The gallery has no answer for ${channel}.`)
    return answer(...args)
  },
  on: (event: string, handler: (payload: unknown) => void) => {
    const listener = (message: Event) => handler((message as CustomEvent).detail)
    hostEvents.addEventListener(event, listener)
    return () => hostEvents.removeEventListener(event, listener)
  },
  getPathForFile: (file: File) => `/clips/${file.name}`,
  mediaUrl: (path: string) => path,
  shell: { openUrl: async (url: string) => void window.open(url, '_blank', 'noopener') },
  secrets: { load: async () => null, save: async () => {}, clear: async () => {} },
  platform: 'linux',
}

globalThis.api = host as unknown as Bridge

/** What the online service would answer, by path; a function gets the request's body. */
export const serviceAnswers: Record<string, unknown> = {}

const realFetch = fetch
globalThis.fetch = async (input, init) => {
  const [path = ''] = String(input).split('?')
  if (!path.startsWith('/server/')) return realFetch(input, init)
  const answer = serviceAnswers[path]
  if (answer === undefined) return new Response('', { status: 404 })
  return Response.json(
    typeof answer === 'function' ? answer(JSON.parse(String(init?.body ?? null))) : answer,
  )
}
