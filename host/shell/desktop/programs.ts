import { Effect, Layer, ManagedRuntime } from 'effect'
import { type ProgramOptions, runProgram } from '../../lib/programs/runProgram'

/** A program of the platform. */
export interface Command extends ProgramOptions {
  program: string
  args: string[]
}

export type Programs = ReturnType<typeof createPrograms>

export function createPrograms() {
  const runtime = ManagedRuntime.make(Layer.empty)

  return {
    /** Waits for the program's end. Rejects when it is missing, takes too long or is ended by `signal`. */
    run(
      { program, args, ...options }: Command,
      {
        longestMs = Number.POSITIVE_INFINITY,
        signal,
      }: { longestMs?: number; signal?: AbortSignal } = {},
    ) {
      const end = runProgram(program, args, options).pipe(Effect.timeout(longestMs))
      return runtime.runPromise(end, { signal })
    },

    /**
     * Starts a program that works beside the application until its input ends. The returned function
     * ends it; `onEnd` hears why it ended by itself, or never started.
     */
    keep({ program, args, ...options }: Command, onEnd: (reason: string) => void) {
      // yad waits for the word, the others for the end
      const end = runProgram(program, args, { ...options, lastInput: 'quit\n' }).pipe(
        Effect.match({
          onSuccess: ({ code, signal }) => onEnd(`${program} ended with ${signal ?? code}`),
          onFailure: ({ message }) => onEnd(message),
        }),
      )
      return runtime.runCallback(end)
    },

    /** Ends everything that still runs. */
    dispose: () => runtime.dispose(),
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
