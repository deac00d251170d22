import childProcess from 'node:child_process'
import { writeFileSync } from 'node:fs'
import { syncBuiltinESMExports } from 'node:module'

const EXTENSION = '.stand-in.cjs'

/**
 * Only for tests: puts a program beside `path` that does what `main` does, for where the real one doesn't
 * end as the test needs it. `main` runs on its own, so it knows nothing but its arguments and Node.js.
 */
export function standIn<Fact>(
  path: string,
  main: (args: string[], fact: Fact) => unknown,
  fact?: Fact,
) {
  const program = path + EXTENSION
  writeFileSync(program, `(${main})(process.argv.slice(2), ${JSON.stringify(fact)})`)
  return program
}

// Windows starts no scripts as programs, so Node.js is started in their place.
const { spawn } = childProcess
childProcess.spawn = ((program: string, args: string[], options: childProcess.SpawnOptions) =>
  program.endsWith(EXTENSION)
    ? spawn(process.execPath, [program, ...args], options)
    : spawn(program, args, options)) as typeof spawn
syncBuiltinESMExports()
