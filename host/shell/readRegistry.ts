import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { Effect } from 'effect'
import { runProgram } from '../lib/programs/runProgram'
import { inScratchFolder } from '../lib/scratch'

/**
 * A text from the registry of Windows. It is exported, since what `reg` prints lacks the letters that
 * the console's encoding doesn't have, such as those of "Tài liệu".
 */
export const readRegistry = (key: string, name: string) =>
  Effect.runPromise(
    inScratchFolder('registry', (folder) => {
      const file = join(folder, 'exported.reg')
      return runProgram('reg', ['export', key, file, '/y']).pipe(
        Effect.andThen(Effect.promise(() => readFile(file, 'utf16le'))),
        Effect.map((exported) => findText(exported, name)),
      )
    }),
  )

function findText(exported: string, name: string) {
  const line = exported.split(`"${name}"=`)[1] ?? ''
  const [, bytes] = /^hex\(2\):([\da-f,\\\s]+)/.exec(line) ?? []
  if (bytes)
    return Buffer.from(bytes.replace(/[^\da-f]/g, ''), 'hex')
      .toString('utf16le')
      .slice(0, -1)
  return /^"(.*)"/.exec(line)?.[1]?.replace(/\\(.)/g, '$1')
}
