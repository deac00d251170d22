/*
 * Lets screens run in a plain browser page: importing it sets a global `api` whose `invoke`
 * answers from the `answers` table, and replaces `fetch` so that requests under `/server/` on the
 * page's own origin go to a service router in memory. The answers read and change `hostState`,
 * which other gallery code fills with files, while the router works on the state made from
 * `serviceState`. Events go the other way, from `sendHostEvent` through one event target to the
 * handlers given to `on`. It all happens on import, so the import has to come before code that
 * uses `api`.
 */
import type { ChannelArgs, ChannelName, ChannelResult } from '../../common/channels'
import type { SaveDialogOptions } from '../../common/dialogs'
import type { HostEvents } from '../../common/events'
import type { ProjectMeta } from '../../common/projects'
import type { TikTokProfile } from '../../common/tiktok'
import { createRouter } from '../../service/router'
import { signedInState } from '../../service/signedInState'
import { type Account, newAccount } from '../../service/state'
import { setSessionToken } from '../online/session'
import { projects } from './sampleData'

/** What the host knows. `files` has the contents of the user's files, by path. */
export const hostState = {
  projects,
  files: new Map<string, { url: string; size: number }>(),
  tiktokProfiles: null as TikTokProfile[] | null,
}

/**
 * A project without a `dir` gets its folder from its name, so renaming it also changes its folder.
 * One made by `create_project` has a `dir` and keeps it.
 */
const folderOf = ({ dir, name }: ProjectMeta) => dir ?? `/home/lan/Videos/${name}`

/**
 * Ties each answer to the arguments and result of its own channel. The `?` lets channels be left
 * out, and `invoke` rejects for those.
 */
type Answers = {
  [Name in ChannelName]?: (
    ...args: ChannelArgs<Name>
  ) => ChannelResult<Name> | Promise<ChannelResult<Name>>
}

/** What the host would answer. Anything else rejects, as a channel does that isn't built. */
export const answers: Answers = {
  list_projects: () => hostState.projects,
  'projects:list_lost': () => false,
  // The numbers come from the place in the list: the third project has 2 * 37 = 74 videos and 2
  // voices, the first has none of either.
  get_projects_stats: () =>
    hostState.projects.map(({ id }, index) => ({ id, videos: index * 37, voices: index })),
  create_project({ name, parentPath }) {
    const now = Date.now()
    const dir = `${parentPath}/${name}`
    const project = { id: `new-${now}`, name, createdAt: now, updatedAt: now, dir }
    // A new array replaces the old one, so a list that `list_projects` gave out earlier doesn't
    // change in its holder's hands. Renaming and deleting do the same.
    hostState.projects = [...hostState.projects, project]
    return project
  },
  rename_project({ projectId, newName }) {
    hostState.projects = hostState.projects.map((project) =>
      project.id === projectId ? { ...project, name: newName, updatedAt: Date.now() } : project,
    )
  },
  delete_project({ projectId }) {
    hostState.projects = hostState.projects.filter(({ id }) => id !== projectId)
  },
  get_project_dir({ projectId }) {
    const project = hostState.projects.find(({ id }) => id === projectId)
    // An unknown id gives an empty string, not an error.
    return project ? folderOf(project) : ''
  },
  find_project: () => null,
  load_pools: () => null,
  save_pools: () => undefined,
  'draft:load': () => null,
  'draft:look': () => null,
  'draft:save': () => undefined,
  'telemetry:error': () => undefined,
  'tiktok:jobs_list': () => ({}),
  'tiktok:held_list': () => [],
  'tiktok:plan_list': () => [],
  'tiktok:daily_quota': () => ({ limit: 20, posted: {} }),
  'tiktok:profiles_list': () => hostState.tiktokProfiles,
  'tiktok:profiles_save'({ profiles }) {
    hostState.tiktokProfiles = profiles
  },
  'tiktok:posted_list': () => ({}),
  'tiktok:started_list': () => ({
    here: 'here',
    videos: {},
    isShared: false,
    isUnread: false,
    earlier: {},
  }),
  'tiktok:started_save': () => undefined,
  'tiktok:posted_add': () => undefined,
  'models:state': () => ({ status: 'missing', bytes: 77_100_477 }),
  'models:terms': () => 'You agree not to use the model to imitate a real person.\n'.repeat(30),
  'models:fetch': () => undefined,
}

const hostEvents = new EventTarget()

/**
 * The handlers have run by the time this returns, since `dispatchEvent` is synchronous. An event
 * that nobody listens for at that moment is lost.
 */
export const sendHostEvent = <Event extends keyof HostEvents>(
  event: Event,
  payload: HostEvents[Event],
) => hostEvents.dispatchEvent(new CustomEvent(event, { detail: payload }))

const host = {
  invoke: async (channel: ChannelName, ...args: never[]) => {
    // With a channel known only at run time, the compiler can't match arguments to answer, so the
    // cast gives up that check here.
    const answer = answers[channel] as ((...args: never[]) => unknown) | undefined
    // In an async function a throw reaches the caller as a rejected promise; an error thrown by an
    // answer does too.
    if (!answer) throw new Error(`The gallery has no answer for ${channel}.`)
    return answer(...args)
  },
  on: (event: string, handler: (payload: unknown) => void) => {
    // This wrapper is what the event target knows, so the function returned below has to remove it
    // and not `handler`.
    const listener = (message: Event) => handler((message as CustomEvent).detail)
    hostEvents.addEventListener(event, listener)
    return () => hostEvents.removeEventListener(event, listener)
  },
  ping: async () => 'pong',
  getVersion: async () => '1.7.2',
  quit: async () => {},
  getPathForFile: (file: File) => `/clips/${file.name}`,
  // A path that isn't in `hostState.files` comes back as it is, so the address of an ordinary
  // picture still works.
  mediaUrl: (path: string) => hostState.files.get(path)?.url ?? path,
  getDocumentsPath: async () => '/home/lan/Documents',
  fs: {
    // A project's folder exists even while no file has been put in it.
    exists: async (path: string) =>
      hostState.files.has(path) || hostState.projects.some((project) => folderOf(project) === path),
    // For `/clips`, the path `/clips/a.mp4` splits into an empty part and `a.mp4`, and the second
    // is the entry. A path without `/clips/` in it has no second part, and the empty array leaves
    // it out.
    readdir: async (folder: string) =>
      [...hostState.files.keys()].flatMap((path) => path.split(`${folder}/`)[1] ?? []),
    trash: async () => {},
    stat: async (path: string) => {
      const isFolder = hostState.projects.some((project) => folderOf(project) === path)
      const file = hostState.files.get(path) ?? (isFolder ? { size: 0 } : undefined)
      if (!file) throw new Error(`There is no ${path}`)
      return { size: file.size, mtime: 0, isDirectory: false }
    },
  },
  path: { join: (...parts: string[]) => parts.join('/'), sep: '/' },
  dialog: {
    open: async () => '/home/lan/Videos',
    // Answers at once with the suggested path, or null when there is none.
    save: async ({ defaultPath }: SaveDialogOptions) => defaultPath ?? null,
  },
  shell: {
    reveal: async () => {},
    openFolder: async () => {},
    openUrl: async (url: string) => void window.open(url, '_blank', 'noopener'),
    /** Only Drive's picker opens there; the user picks all. */
    openUrlInChrome: async () => {
      // The ids are taken at the call, and the event follows 1.5 seconds later, when the call
      // itself has long resolved. `serviceState` is declared further down, which works because it
      // is only read here on a call.
      const pickedFileIds = serviceState.driveFiles.map(({ id }) => id)
      const pick = () => sendHostEvent('drive:callback', { status: 'connected', pickedFileIds })
      setTimeout(pick, 1500)
    },
  },
  win: {
    show: async () => {},
    minimize: async () => {},
    maximize: async () => {},
    close: async () => {},
    isMaximized: async () => false,
    onResized: () => () => {},
  },
  notify: { show: async () => {} },
  push: { start: async () => 'gallery', stop: async () => {} },
  secrets: { load: async () => null, save: async () => {}, clear: async () => {} },
  getDeviceName: async () => 'MAY-LAN',
  platform: 'linux',
  serviceAddress: location.origin,
  hasOwnService: true,
}

Object.assign(globalThis, { api: host })

/** What the online service knows of the user. */
export const serviceState: Account = {
  ...newAccount('Lan', 'lan@example.com'),
  driveAccount: { email: 'lan@example.com', needsReconnect: false },
  driveFiles: ['Mặc thử 1', 'Mặc thử 2', 'Mặc thử 3'].map((name) => ({
    id: name,
    name: `${name}.mp4`,
    size: 40_000_000,
  })),
  appConfig: { communityUrl: 'https://community.example.com/' },
}
/** All that the online service keeps. */
export const onlineState = signedInState(serviceState, 'gallery')
const service = createRouter(onlineState)
/** Answers the next request of a path in place of the service. */
export const { answerNext } = service
// The same string that `signedInState` got above; change them together.
setSessionToken('gallery')

/**
 * Kept before the next statement replaces it, or the replacement would call itself without end.
 */
const realFetch = fetch
globalThis.fetch = async (input, init) => {
  // The origin is part of the comparison, so only absolute addresses under `/server/` reach the
  // router. Everything else goes to the network.
  const isForService = String(input).startsWith(`${location.origin}/server/`)
  return isForService ? service.fetch(new Request(input, init)) : realFetch(input, init)
}
