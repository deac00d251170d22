import { execFile, type SpawnOptions, spawn } from 'node:child_process'
import { createInterface } from 'node:readline'

/** A program of the platform. It is started without a shell, so an argument is only ever data. */
export interface Command
  extends Pick<SpawnOptions, 'env' | 'windowsHide' | 'windowsVerbatimArguments'> {
  program: string
  args: string[]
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

const spawnOptions = ({ program, args, env, ...options }: Command) => ({
  windowsHide: true, // no console window beside the program's own
  env: { ...process.env, ...env },
  ...options,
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
          else reject(new Error(`it ended with ${error?.signal ?? code}`))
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
