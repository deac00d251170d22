import { Hono } from 'hono'
import { cors } from 'hono/cors'
import { createMiddleware } from 'hono/factory'
import type { UpgradeWebSocket } from 'hono/ws'
import { TEMPLATE_IMAGES } from '../common/titles/savedTemplates'
import { affiliate } from './affiliate'
import { appConfig } from './appConfig'
import { assistant } from './assistant/assistant'
import type { LanguageModel } from './assistant/languageModel'
import { linkDevice, waitingDevice } from './device'
import { createDeviceLogins } from './deviceLogins'
import { channels } from './downloader'
import { drive } from './drive'
import type { DriveVisits } from './google/driveVisits'
import type { Google } from './google/google'
import { googleApi } from './google/googleApi'
import { notifications } from './notifications'
import { drivePages } from './pages/drivePages'
import { type Place, pages } from './pages/pages'
import { teamPages } from './pages/teamPages'
import { createVisits } from './pages/visits'
import { pushDevices, pushNetwork } from './push'
import { createPushSender } from './pushSender'
import { collaborators } from './referrals/collaborators'
import { referrals } from './referrals/referrals'
import { reports } from './reports'
import { createSeal } from './seal'
import { auth, type Keeping, requireSession } from './session'
import type { ServiceState } from './state'
import { filesInMemory, type StoredFiles } from './storedFiles'
import { type TeamVisits, teams } from './teams'
import { telemetry } from './telemetry'
import { accountCap } from './tiktok/accountCap'
import { createTikTokSite } from './tiktok/site'
import { templateImages, titleTemplates } from './titleTemplates'
import { createVoiceJobs } from './voice/jobs'
import { insideAPage, type VoiceSurroundings } from './voice/surroundings'
import { voice } from './voice/voice'
import { createVoiceFiles } from './voice/voiceFiles'

export type Answer = (request: Request) => Response | Promise<Response>
export type Fetch = (request: Request, env: object) => Response | Promise<Response>

/** What only Node.js can do; a page does without. */
export interface Surroundings extends Partial<Place> {
  /** Keeps the state, as JSON, before the request that changed it is answered. */
  keep?: (state: string) => Promise<void>
  upgradeWebSocket?: UpgradeWebSocket
  google?: Google
  /** Without one, the assistant follows a few rules of its own. */
  languageModel?: LanguageModel
  voices?: VoiceSurroundings
  /** Of the titles that users keep. */
  titleImages?: StoredFiles
}

const BOOKMARK = 'x-d1-bookmark'

/** The online service without its server, so that it also runs inside a page. */
export function createRouter(
  state: ServiceState,
  {
    keep = async () => {},
    upgradeWebSocket,
    userName = '',
    folder = '',
    google,
    languageModel,
    voices = insideAPage(),
    titleImages = filesInMemory(),
  }: Surroundings = {},
) {
  const logins = createDeviceLogins(state)
  const sender = createPushSender(state)
  const teamVisits: TeamVisits = createVisits('/team')
  const driveVisits: DriveVisits = createVisits('/google')
  const seal = createSeal()
  const voiceFiles = createVoiceFiles(seal, voices)
  const voiceJobs = createVoiceJobs(state, voiceFiles, voices.speak)
  const tiktok = createTikTokSite(state)
  const app = new Hono<{ Bindings: { givenAnswer?: Response } }>()
    .notFound((c) => c.body(null, 404))
    .use(onlyThisComputer)
    .use(
      '/server/*',
      cors({
        allowMethods: ['GET', 'POST', 'PATCH', 'DELETE'],
        allowHeaders: ['Authorization', 'Content-Type', BOOKMARK],
        exposeHeaders: [BOOKMARK],
        maxAge: 600,
      }),
    )
    .use('/server/*', async (c, next) => {
      await next()
      c.header('Cache-Control', 'no-store') // browsers keep answers on the disk, tokens too
    })
    .use(keptBeforeAnswered(state, keep))
    .use(async (c, next) => c.env?.givenAnswer ?? next())
    .use(async (c, next) => {
      if (new URL(c.req.url).hostname !== tiktok.hostname) return next()
      const answer = await tiktok.fetch(c.req.raw)
      return answer.status === 404 ? next() : answer // its pages have the same looks as those here
    })
    .route('/', pages(state, logins, { userName, folder, modelHost: languageModel?.host }))
    .route('/tiktok-posts', tiktok.postPages)
    .route('/team', teamPages(state, teamVisits))
    .route('/reports', reports(state))
    .route('/server/device', waitingDevice(logins, upgradeWebSocket))
    .route('/server/push', pushNetwork(sender, upgradeWebSocket))
    .route(TEMPLATE_IMAGES, templateImages(titleImages))
    .route('/server/public/affiliate', affiliate(state))
    .use('/server/*', requireSession(state))
    .route('/server/device', linkDevice(logins))
    .route('/server/auth', auth(state))
    .route('/server', appConfig)
    .route('/server/teams', teams(teamVisits))
    .route('/server', pushDevices(sender))
    .route('/server/notifications', notifications(sender))
    .route('/server/telemetry', telemetry)
    .route('/server/drive', drive(seal, driveVisits, google))
    .route('/server/voice', voice(voiceJobs, voiceFiles, voices))
    .route('/server/ai', assistant(languageModel))
    .route('/server/tiktok/account-cap', accountCap(state))
    .route('/server/referrals', referrals(state))
    .route('/server/collaborators', collaborators(state))
    .route('/server/title-templates', titleTemplates(state, titleImages))
    .route('/server/tiktok/user', channels)
    .route('/voice-files', voiceFiles.routes)
  if (google) {
    app
      .route('/', googleApi(state, seal, google.files))
      .route('/google', drivePages(state, driveVisits, google))
  }

  const nextAnswers = new Map<string, Answer[]>()
  return {
    app,
    async fetch(request: Request, env?: object) {
      const isPreflight = request.method === 'OPTIONS'
      const answer = !isPreflight && nextAnswers.get(new URL(request.url).pathname)?.shift()
      return app.fetch(request, answer ? { givenAnswer: await answer(request) } : env)
    },
    /** The address with which the user's browser gets into a page for them alone. */
    addressForUser(address: string) {
      const url = new URL(address)
      const postPath = tiktok.pathForUser(url)
      if (postPath) return `http://127.0.0.1:${url.port}${postPath}`
      const login = logins.find('pageId', url.pathname.replace('/sign-in/', ''))
      if (!login) return address
      url.searchParams.set('key', logins.pageKeyOf(login))
      return url.href
    },
    /** For tests: answers the next request of a path in place of the service. */
    answerNext(path: string, answer: Answer) {
      nextAnswers.set(path, [...(nextAnswers.get(path) ?? []), answer])
    },
    tiktok,
    stop: voiceJobs.stop,
  }
}

const LOOPBACK = /^(127\.0\.0\.1|\[::1\]|([^.]+\.)*localhost)$/

const isHere = (address: string) =>
  URL.canParse(address) && LOOPBACK.test(new URL(address).hostname)

/** Refuses what a website asks by way of the user's browser, also under a name that leads here. */
const onlyThisComputer = createMiddleware(async (c, next) => {
  const { url } = c.req
  return isHere(url) && isHere(c.req.header('Origin') ?? url) ? next() : c.body(null, 403)
})

/** The bookmark tells the client that something has been written. */
function keptBeforeAnswered(state: ServiceState, keep: (state: string) => Promise<void>) {
  let kept = JSON.stringify(state)
  let bookmark = crypto.randomUUID()
  let writing: Promise<void> | undefined
  return createMiddleware<Keeping>(async (c, next) => {
    const returns: (() => void)[] = []
    c.set('ifNotKept', (giveBack) => returns.push(giveBack))
    await next()
    const text = JSON.stringify(state)
    if (text !== kept) {
      kept = text // also when it fails now, for the next change is written with all before it
      bookmark = crypto.randomUUID()
      const written = keep(text)
        .catch((error) => {
          for (const giveBack of returns) giveBack()
          kept = JSON.stringify(state)
          throw error
        })
        .finally(() => {
          if (writing === written) writing = undefined
        })
      writing = written
      // Nobody should wait for what is only counted, least of all an application that quits.
      if (c.req.path.startsWith('/server/telemetry/')) written.catch(() => {})
      else await written
    } else if (c.req.method !== 'GET') {
      await writing // what was sent twice is there only if the first one is kept
    }
    c.header(BOOKMARK, bookmark)
  })
}
