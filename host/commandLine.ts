import { resolve } from 'node:path'
import { parseArgs } from 'node:util'
import { serviceAddress } from './onlineService'
import { appDataFolder } from './shell/userFolders'

export function parseCommandLine(args: string[]) {
  const { values } = parseArgs({
    args,
    allowPositionals: true,
    options: {
      headless: { type: 'boolean', default: false },
      'user-data': { type: 'string' },
      'devtools-port': { type: 'string' },
      service: { type: 'string' },
    },
  })
  const port = values['devtools-port']
  return {
    headless: values.headless,
    appDataDir: values['user-data'] ? resolve(values['user-data']) : appDataFolder(),
    devtoolsPort: port === undefined ? undefined : Number(port),
    service: values.service === undefined ? undefined : serviceAddress(values.service),
  }
}

/**
 * What a link is added to, so that it comes to the application on the same data: the running one, or
 * a new one. What the link brings along is never taken for an option.
 */
export const argumentsForLinks = ({ appDataDir, service }: ReturnType<typeof parseCommandLine>) => [
  `--user-data=${appDataDir}`,
  ...(service === undefined ? [] : [`--service=${service}`]),
  '--',
]
