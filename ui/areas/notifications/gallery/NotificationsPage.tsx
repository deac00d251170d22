/*
 * Shows the inbox in scenes that differ in what the fake service holds and how it answers.
 * `prepare` puts the notifications of a scene into the shared `serviceState` and registers its
 * special answers by path; the screen itself is the same in all of them.
 */
import type { NotificationItem } from '../../../../common/notifications'
import { answerNext, serviceState } from '../../../gallery/fakeHost'
import { Scenes } from '../../../gallery/Sample'
import { SampleScreen } from '../../../gallery/SampleScreen'
import { LONG_NAME } from '../../../gallery/sampleData'
import { NotificationsScreen } from '../inbox/NotificationsScreen'

const HOUR_MS = 3_600_000

/**
 * The first two are unread. Each is 7 hours older than the one before, so the last of 25 is 168
 * hours, or a week, old. `more` comes last and replaces any of these values.
 */
const notification = (index: number, more: Partial<NotificationItem> = {}): NotificationItem => ({
  id: String(index),
  title: 'Đã có phiên bản 1.8.0',
  body: 'Xuất video nhanh hơn, và thêm 12 mẫu tiêu đề mới.',
  link: 'https://example.com/',
  readAt: index < 2 ? null : new Date().toISOString(),
  createdAt: new Date(Date.now() - index * 7 * HOUR_MS).toISOString(),
  ...more,
})

interface Scene {
  notifications?: NotificationItem[]
  /** Instead of the service's own. */
  answers?: Record<string, () => Response | Promise<Response>>
}

const INBOX = '/server/notifications'
const few = Array.from({ length: 4 }, (_, index) => notification(index))
const refuse = () => new Response(null, { status: 503 })
/**
 * A promise that never settles keeps the screen waiting for as long as the scene is open.
 */
const never = () => new Promise<Response>(() => {})

/**
 * The scenes about marking replace only the answer under `read-all`, so their list still loads and
 * there is something to mark.
 */
const SCENES: Record<string, Scene> = {
  'A few notifications': { notifications: few },
  Loading: { answers: { [INBOX]: never } },
  'No notification': {},
  'Not loaded': { answers: { [INBOX]: refuse } },
  'Long texts': {
    notifications: [
      notification(0, { title: LONG_NAME.repeat(3), body: `${LONG_NAME}\n\n`.repeat(4) }),
      notification(1, { title: 'Aaaaaaaaaa'.repeat(20), body: 'https://a'.repeat(40) }),
      notification(2, { title: '<b>Không phải</b> HTML', body: '' }),
    ],
  },
  'Several pages': { notifications: Array.from({ length: 25 }, (_, index) => notification(index)) },
  'Marking never ends': { notifications: few, answers: { [`${INBOX}/read-all`]: never } },
  'Marking fails': { notifications: few, answers: { [`${INBOX}/read-all`]: refuse } },
}

/**
 * A scene that names no notifications gets an empty list, which also clears what an earlier scene
 * left in the shared state.
 */
function prepare({ notifications = [], answers = {} }: Scene) {
  serviceState.notifications = notifications
  for (const [path, answer] of Object.entries(answers)) answerNext(path, answer)
}

/** The inbox, with a service that answers well, badly or not at all. */
export const NotificationsPage = () => (
  <Scenes scenes={SCENES} prepare={prepare}>
    {() => <SampleScreen path="/notifications" screen={NotificationsScreen} />}
  </Scenes>
)
