/*
 * Plays the page's part in a test: it signs in to the bridge with a key from the server's address,
 * makes calls through a `Peer` and gathers the events that the host sends. `reload` swaps the
 * connection underneath, while the object handed to the test and the lists it collects stay the
 * same.
 */
import { createHmac } from 'node:crypto'
import { once } from 'node:events'
import { expect } from 'vitest'
import { WebSocket } from 'ws'
import type { ChannelArgs, ChannelName, ChannelResult } from '../../common/channels'
import type { HostEvents } from '../../common/events'
import { Peer } from '../../common/peer'
import type { LoopbackServer } from '../../host/shell/LoopbackServer'

/** Speaks to the host as the page does, over a connection like that of its bridge. */
export async function connectInPlaceOfPage(server: LoopbackServer, port: number) {
  const [, key = ''] = server.address('').split('#key=')
  const signature = createHmac('sha256', key).update('/bridge').digest('hex')
  // Kept outside `connect`, so what is being collected goes on filling after a reload.
  const listeners = new Set<(event: string, payload: unknown) => void>()

  async function connect() {
    const socket = new WebSocket(`ws://127.0.0.1:${port}/bridge?signature=${signature}`)
    const host = new Peer(
      (data) => socket.send(data),
      (_, [event, payload]) => {
        for (const listener of listeners) listener(event as string, payload)
      },
    )
    // `ws` hands over text as bytes too, so `isBinary` alone tells which messages have to become
    // strings.
    socket.on('message', (data, isBinary) =>
      host.receive(isBinary ? (data as Buffer) : data.toString()),
    )
    socket.on('close', () => host.lost(new Error('The host has gone.')))
    await once(socket, 'open')
    return { socket, host }
  }
  let connection = await connect()

  return {
    invoke: <Name extends ChannelName>(channel: Name, ...args: ChannelArgs<Name>) =>
      connection.host.call(channel, ...args) as Promise<ChannelResult<Name>>,

    /** Collects what the host sends from now on. */
    collect<Event extends keyof HostEvents>(event: Event) {
      const payloads: HostEvents[Event][] = []
      listeners.add((name, payload) => {
        if (name === event) payloads.push(payload as HostEvents[Event])
      })
      return payloads
    },

    /** What the page had asked for is then of use to nobody. */
    async reload() {
      // Taken before the cut, so that the poll watches the signal of the connection that ends.
      const { pageGone } = server
      connection.socket.terminate()
      await expect.poll(() => pageGone.aborted).toBe(true)
      connection = await connect()
    },
  }
}
