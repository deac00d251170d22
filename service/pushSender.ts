import type { NotificationItem, PushMessage } from '../common/notifications'
import type { Session } from './session'

/** A computer that shows what its signed-in user is sent. */
interface PushDevice {
  /** The digest of a secret that only this device knows. */
  token: string
  /** What it has not received yet, the oldest first. */
  waiting: PushMessage[]
}

export interface PushSession extends Session {
  /** Shows the user's notifications on that computer, for as long as the session lasts. */
  push?: PushDevice
}

export type PushSender = ReturnType<typeof createPushSender>

type Deliver = (message: PushMessage) => void

/** After a long absence, more would flood the desktop. The inbox has them all. */
const MOST_WAITING = 5

export function createPushSender(state: { sessions: PushSession[] }) {
  const connected = new Map<string, Deliver>()

  function changeDevices(change: (device: PushDevice, session: PushSession) => PushDevice) {
    state.sessions = state.sessions.map((session) =>
      session.push ? { ...session, push: change(session.push, session) } : session,
    )
  }

  return {
    /** From now on this device gets what the user of this session is sent, and nobody else's. */
    register({ tokenDigest }: Session, token: string) {
      state.sessions = state.sessions.map((session) => {
        const isMeant = session.tokenDigest === tokenDigest
        const isRegistered = session.push?.token === token
        if (isMeant === isRegistered) return session
        return { ...session, push: isMeant ? { token, waiting: [] } : undefined }
      })
    },

    unregister({ tokenDigest }: Session, token: string) {
      state.sessions = state.sessions.map((session) =>
        session.tokenDigest === tokenDigest && session.push?.token === token
          ? { ...session, push: undefined }
          : session,
      )
    },

    /** Sends to all devices on which the user is signed in; it waits for those that are away. */
    send(userId: string, { id, title, body, link }: NotificationItem) {
      const message: PushMessage = {
        persistentId: id,
        notification: { title, body },
        data: { title, body, notificationId: id, link },
      }
      changeDevices((device, session) => {
        if (session.userId !== userId) return device
        connected.get(device.token)?.(message)
        return { ...device, waiting: [...device.waiting, message].slice(-MOST_WAITING) }
      })
    },

    /** Delivers what waits and what is sent from now on, until the returned function is called. */
    connect(token: string, deliver: Deliver) {
      connected.set(token, deliver)
      for (const { push } of state.sessions) {
        if (push?.token === token) push.waiting.forEach(deliver)
      }
      return () => {
        if (connected.get(token) === deliver) connected.delete(token)
      }
    },

    confirm(token: string, received: string[]) {
      changeDevices((device) =>
        device.token === token
          ? {
              ...device,
              waiting: device.waiting.filter(
                ({ persistentId }) => !received.includes(persistentId),
              ),
            }
          : device,
      )
    },
  }
}
