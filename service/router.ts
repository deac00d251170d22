import { Hono } from 'hono'
import { type AppConfigState, appConfig } from './appConfig'
import { type DriveState, drive } from './drive'
import { type NotificationsState, notifications } from './notifications'
import { type TeamsState, teams } from './teams'
import { type TelemetryState, telemetry } from './telemetry'

/** All that the service knows: plain data, in which requests replace what they change. */
export interface ServiceState
  extends AppConfigState,
    TeamsState,
    NotificationsState,
    TelemetryState,
    DriveState {
  /** Of everyone who is signed in. */
  sessionTokens: string[]
}

export const emptyState = (): ServiceState => ({
  sessionTokens: [],
  appConfig: {},
  featureFlags: {},
  teams: [],
  notifications: [],
  telemetryEvents: [],
  driveAccount: null,
  driveItems: [],
  driveFiles: [],
})

export type Answer = (request: Request) => Response | Promise<Response>

/** The online service without its server, so that it also runs inside a page. */
export function createRouter(state: ServiceState) {
  const app = new Hono()
    .notFound((c) => c.body(null, 404))
    .use('/server/*', async (c, next) => {
      const header = c.req.header('Authorization')
      if (!state.sessionTokens.some((token) => header === `Bearer ${token}`)) {
        return c.body(null, 401)
      }
      await next()
    })
    .route('/server', appConfig(state))
    .route('/server/teams', teams(state))
    .route('/server/notifications', notifications(state))
    .route('/server/telemetry', telemetry(state))
    .route('/server/drive', drive(state))

  const nextAnswers = new Map<string, Answer[]>()
  return {
    app,
    fetch: async (request: Request) => {
      const answer = nextAnswers.get(new URL(request.url).pathname)?.shift() ?? app.fetch
      return answer(request)
    },
    /** For tests: answers the next request of a path in place of the service. */
    answerNext(path: string, answer: Answer) {
      nextAnswers.set(path, [...(nextAnswers.get(path) ?? []), answer])
    },
  }
}
