/*
 * Connects one push receiver at a time with the desktop and the window. A start reads the stored
 * state, connects and answers the device's token; a message is first saved as received, then shown
 * on the desktop and sent to the page. Starts and stops share a counter, by which an overtaken
 * start notices that it no longer counts and answers null.
 */
import type { PushConfig, PushPayload } from '../../../common/notifications'
import { log } from '../../lib/log'
import type { Host } from '../room'
import { type IncomingPush, PushReceiver } from './PushReceiver'
import { forgetPushState, readPushState } from './pushState'

/** Shows what the online service sends the user. Of several starts and stops the last one counts. */
export function registerPushHandlers({
  window,
  desktop,
  folders,
  quitting,
  pushAddress: address,
}: Pick<Host, 'window' | 'desktop' | 'folders' | 'quitting' | 'pushAddress'>) {
  let generation = 0
  let receiver: PushReceiver | undefined

  function stop() {
    generation++
    receiver?.destroy()
    receiver = undefined
  }
  quitting.addEventListener('abort', stop)

  async function start(config: PushConfig): Promise<string | null> {
    stop()
    const started = generation
    const isCurrent = () => generation === started && !quitting.aborted

    const { save, ...state } = await readPushState(folders.appDataDir, desktop.secrets)
    // A stop that came during the read had no receiver to destroy, so none may be made after it.
    if (!isCurrent()) return null
    const current = new PushReceiver({
      address,
      config,
      ...state,
      async onMessage(message) {
        if (!isCurrent()) return
        // Before showing, so that a restart in between already knows the id. A save that fails is
        // only logged, and the message is still shown.
        await save(current.persistentIds)
        show(message)
      },
    })
    receiver = current
    try {
      const token = await current.connect()
      if (!isCurrent()) return null
      await save(current.persistentIds)
      return isCurrent() ? token : null
    } catch (error) {
      // Destroying an overtaken receiver also ends here. Calling stop() for it would destroy the
      // receiver of the newer start.
      if (isCurrent()) {
        log.warn('[push] không kết nối được FCM', error)
        stop()
      }
      return null
    }
  }

  function show(message: IncomingPush) {
    const payload = toPushPayload(message)
    if (!payload) return log.warn('[push] tin không có tiêu đề, bỏ qua', message)
    desktop.notify(payload.title, payload.body, async () => {
      await window.show()
      window.send('push:open', payload)
    })
    window.send('push:received', payload)
  }

  return {
    'push:start': start,
    /** At sign-out. What still waits for this user must not reach the next one. */
    'push:stop'() {
      // Comes first, so that no later message saves its id and makes the removed file anew.
      stop()
      return forgetPushState(folders.appDataDir)
    },
  }
}

function toPushPayload({ notification, data }: IncomingPush): PushPayload | null {
  const title = textOf(notification.title) ?? textOf(data.title)
  if (title === null) return null
  return {
    title,
    body: textOf(notification.body) ?? textOf(data.body) ?? '',
    notificationId: textOf(data.notificationId),
    link: textOf(data.link),
  }
}

/**
 * Blank text counts as missing, but other text keeps its spaces.
 */
const textOf = (value: unknown) => (typeof value === 'string' && value.trim() ? value : null)
