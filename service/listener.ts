/*
 * Puts the service, or the releases alone, behind an HTTP server that already exists. The kept
 * state is read first, then the router is built on it, and only then are the server's listeners
 * replaced, so the earlier ones stay in charge until the router can answer. The Google server
 * starts when somebody first needs it, and uses the same `fetch`.
 */
import type { createServer, RequestListener, Server } from 'node:http'
import { userInfo } from 'node:os'
import { join } from 'node:path'
import { createAdaptorServer, upgradeWebSocket } from '@hono/node-server'
import { WebSocketServer } from 'ws'
import { makeLanguageModel } from './assistant/languageModel'
import { filesInFolder } from './filesInFolder'
import { readState, writeState } from './keptState'
import { onDemand } from './onDemand'
import type { Resources, ServiceOptions } from './options'
import { releases } from './releases'
import { createRouter, type Fetch } from './router'
import { hum } from './voice/sound'

/** Gives the router what only Node.js can do: requests from the network, and files. */
export async function serveAll(
  server: Server,
  { kept, speaker = { speak: hum }, languageModel, ...resources }: ServiceOptions,
) {
  const file = join(kept.folder, 'state.json')
  // `googleServer` is declared further down, so this may be called only once that line has run;
  // the router gets the function, not the address.
  const address = async () => `https://${(await googleServer.get()).host}`
  const { app, fetch, stop, ...service } = createRouter(await readState(file, kept), {
    userName: nameOfUser(),
    folder: kept.folder,
    keep: (state) => writeState(file, state, kept),
    upgradeWebSocket,
    google: {
      address,
      files: filesInFolder(join(kept.folder, 'drive')),
      readForm: async (...form) => (await import('./google/readForm')).readForm(...form),
    },
    languageModel: languageModel && makeLanguageModel(languageModel),
    voices: { address, files: filesInFolder(join(kept.folder, 'voices')), ...speaker },
    titleImages: filesInFolder(join(kept.folder, 'title-images')),
  })
  app.route('/', releases(resources))

  const googleServer = onDemand(async () =>
    (await import('./google/googleServer')).startGoogleServer(fetch),
  )
  const hangUp = answer(server, fetch)
  return {
    ...service,
    google: googleServer.get,
    // Sockets go first, then the router stops. `running` never starts a Google server just to
    // close it, but waits for one that is still starting.
    async close() {
      hangUp()
      await stop()
      const running = await googleServer.running()
      running?.close()
    },
  }
}

function nameOfUser() {
  try {
    return userInfo().username
  } catch {
    return '' // in a container the user may have a number only
  }
}

export async function serveReleases(server: Server, resources: Resources) {
  return { close: answer(server, releases(resources).fetch) }
}

/** Takes over from whoever has held the first requests back. The returned function hangs up. */
function answer(server: Server, fetch: Fetch) {
  // With the old listeners left in place, two would answer the same request.
  server.removeAllListeners('request').removeAllListeners('upgrade')
  const sockets = new WebSocketServer({ noServer: true })
  // The adaptor wants to create a server itself. It gets the existing one, with its listener
  // attached, so no second server comes about.
  createAdaptorServer({
    fetch,
    createServer: ((_: object, listener: RequestListener) =>
      server.on('request', listener)) as typeof createServer,
    overrideGlobalObjects: false, // the application uses them too
    websocket: { server: sockets },
  })
  return () => {
    for (const socket of sockets.clients) socket.terminate()
  }
}
