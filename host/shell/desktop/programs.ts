import { execFile, spawn } from 'node:child_process'
import { createInterface } from 'node:readline'

/** A program of the platform. It is started without a shell, so an argument is only ever data. */
export interface Command {
  program: string
  args: string[]
  env?: Record<string, string>
  /** Windows: the arguments are the command line as it stands, quotes and all. */
  verbatim?: boolean
}

export interface Outcome {
  code: number
  output: string
  errors: string
}

export interface Programs {
  /** Waits for the program's end. Rejects when it is missing, crashes or takes too long. */
  run(command: Command, options?: { input?: string; timeoutMs?: number }): Promise<Outcome>
  /**
   * Starts a program that works beside the application and must end as soon as its input closes,
   * which the system sees to even when the application is killed. The returned function ends it.
   */
  keep(
    command: Command,
    listeners: {
      onLine?: (line: string) => void
      /** It ended by itself, or never started. */
      onEnd: (reason: string) => void
    },
  ): () => void
  /** Ends everything that still runs. */
  dispose(): void
}

const spawnOptions = ({ env, verbatim }: Command) => ({
  env: { ...process.env, ...env },
  windowsHide: true,
  windowsVerbatimArguments: verbatim,
})

export function createPrograms(): Programs {
  const endings = new Set<() => void>()

  return {
    run: (command, { input = '', timeoutMs } = {}) =>
      new Promise((resolve, reject) => {
        const options = { ...spawnOptions(command), timeout: timeoutMs, maxBuffer: Infinity }
        const child = execFile(command.program, command.args, options, (error, output, errors) => {
          endings.delete(end)
          const code = error ? error.code : 0
          if (typeof code === 'number') resolve({ code, output, errors })
          else
            reject(new Error(error?.signal ? `it was ended by ${error.signal}` : 'it is missing'))
        })
        const end = () => child.kill()
        endings.add(end)
        child.stdin?.on('error', () => {}) // it may end without reading its input
        child.stdin?.end(input)
      }),

    keep(command, { onLine = () => {}, onEnd }) {
      const child = spawn(command.program, command.args, {
        ...spawnOptions(command),
        stdio: ['pipe', 'pipe', 'ignore'],
      })
      const stop = () => {
        // yad waits for the word, the others for the end
        if (endings.delete(stop)) child.stdin.end('quit\n')
      }
      const ended = (reason: string) => {
        if (endings.delete(stop)) onEnd(reason)
      }
      endings.add(stop)
      child.stdin.on('error', () => {})
      child.on('error', (error) => ended(error.message))
      child.on('exit', (code, signal) => ended(`${command.program} ended with ${signal ?? code}`))
      createInterface({ input: child.stdout }).on('line', onLine)
      return stop
    },

    dispose() {
      for (const end of endings) end()
    },
  }
}

/** A PowerShell script with its data in `$data`; the data never becomes part of the script. */
export const powershell = (script: string, data?: unknown): Command => ({
  program: 'powershell.exe',
  args: [
    '-NoProfile',
    '-NonInteractive',
    '-Sta',
    '-EncodedCommand',
    Buffer.from(POWERSHELL_START + script, 'utf16le').toString('base64'),
  ],
  env: { QUORVANE_DATA: JSON.stringify(data ?? null) },
})

const POWERSHELL_START = `
$ErrorActionPreference = 'Stop'
$ProgressPreference = 'SilentlyContinue'
$data = $env:QUORVANE_DATA | ConvertFrom-Json
`
