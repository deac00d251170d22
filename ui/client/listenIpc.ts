import { type EventObject, fromCallback } from 'xstate'
import type { HostEvents } from '../../common/events'
import { onHostEvent } from './ipcClient'

/** An actor that hands every message of a host event to its machine, for as long as it runs. */
export const listenIpc = <Channel extends keyof HostEvents, Event extends EventObject>(
  channel: Channel,
  toEvent: (payload: HostEvents[Channel]) => Event,
) => fromCallback(({ sendBack }) => onHostEvent(channel, (payload) => sendBack(toEvent(payload))))
