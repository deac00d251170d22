import type { HostEvents } from '../../common/events'
import { createRouter, emptyState, type ServiceState } from '../../service/router'
import { setSessionToken } from '../online/session'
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

Object.assign(globalThis, { api: host })

/** What the online service knows. */
export const serviceState: ServiceState = {
  ...emptyState(),
  sessionTokens: ['gallery'],
  driveAccount: { email: 'lan@example.com', needsReconnect: false },
  appConfig: { communityUrl: 'https://community.example.com/' },
}
const service = createRouter(serviceState)
setSessionToken('gallery')

const realFetch = fetch
globalThis.fetch = async (input, init) => {
  const isForService = String(input).startsWith('/server/')
  return isForService ? service.fetch(new Request(input, init)) : realFetch(input, init)
}
