import { createServer } from 'node:https'
import type { AddressInfo } from 'node:net'
import { createAdaptorServer } from '@hono/node-server'
import { generate } from 'selfsigned'
import type { Fetch } from '../router'

const HOST = '127.0.0.1'

/** Google and the store of the voices are asked by https only. The certificate is new each time, and its key stays in memory. */
export async function startGoogleServer(fetch: Fetch) {
  const { private: key, cert } = await generate([{ name: 'commonName', value: HOST }], {
    keyType: 'ec',
    algorithm: 'sha256',
    extensions: [{ name: 'subjectAltName', altNames: [{ type: 7, ip: HOST }] }],
    // The clock of the computer may be set while the application runs.
    notBeforeDate: new Date('2000-01-01'),
    notAfterDate: new Date('2100-01-01'),
  })
  const server = createAdaptorServer({
    fetch,
    createServer,
    serverOptions: { key, cert },
    hostname: HOST,
    overrideGlobalObjects: false, // the application uses them too
  })
  await new Promise<void>((resolve, reject) => {
    server.once('error', reject)
    server.listen(0, HOST, resolve)
  })
  return {
    host: `${HOST}:${(server.address() as AddressInfo).port}`,
    certificate: cert,
    close() {
      server.close()
      if ('closeAllConnections' in server) server.closeAllConnections()
    },
  }
}
