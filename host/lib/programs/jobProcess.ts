import { fork } from 'node:child_process'
import { Effect } from 'effect'
import { log } from '../log'
import { lastStderrLine, shortenStderr } from '../media/errorOutput'
import type { JobAnswer, JobRequest, Jobs } from './answerJobs'
import { endWithHost } from './endWithHost'

const LONGEST_IDLE_MS = 5 * 60_000

type Done = (answer: Effect.Effect<unknown, Error>) => void

/** Starts the program; `onEnd` is called once it takes no more jobs. */
function startProcess(program: string, onEnd: () => void) {
  const child = fork(program, {
    execArgv: [],
    // The library for models would report to its maker what it is used for.
    env: { ...process.env, ORT_DISABLE_TELEMETRY: '1' },
    serialization: 'advanced', // for bytes
    stdio: ['ignore', 'ignore', 'pipe', 'ipc'],
  })
  const forget = child.pid === undefined ? () => {} : endWithHost(child.pid)
  const waiting = new Map<number, Done>()
  let lastId = 0
  let stderr = ''

  const end = () => {
    onEnd()
    child.kill('SIGKILL')
  }
  const idle = setTimeout(
    () => (waiting.size > 0 ? idle.refresh() : end()),
    LONGEST_IDLE_MS,
  ).unref()
  const lost = (reason: string) => {
    clearTimeout(idle)
    onEnd()
    for (const done of waiting.values()) done(Effect.fail(new Error(reason)))
    waiting.clear()
  }

  child.stderr?.setEncoding('utf8').on('data', (text: string) => {
    stderr = shortenStderr(stderr + text)
    log.warn('[jobs]', text.trimEnd())
  })
  child.on('error', ({ message }) => lost(message))
  child.on('exit', forget)
  child.on('close', (code, signal) => {
    if (waiting.size > 0) log.error('[jobs] ended during its work', { code, signal })
    lost(stderr === '' ? `The process ended with ${signal ?? code}` : lastStderrLine(stderr))
  })
  child.on('message', ({ id, result, error }: JobAnswer) => {
    idle.refresh()
    const done = waiting.get(id)
    waiting.delete(id)
    done?.(
      error ? Effect.fail(Object.assign(new Error(error.message), error)) : Effect.succeed(result),
    )
  })

  return {
    end,
    /** Answers with what gives the job up. The process ends when nobody waits for another one. */
    ask(name: string, argument: unknown, done: Done) {
      const id = ++lastId
      waiting.set(id, done)
      child.send({ id, name, argument } satisfies JobRequest)
      return () => {
        waiting.delete(id)
        if (waiting.size === 0) end()
      }
    },
  }
}

/**
 * Runs jobs in a process of their own: one that ends its process, as a damaged model may, fails
 * alone, and the next job starts a new process. It ends when it is idle, and with the scope.
 *
 * `program` hands the jobs to `answerJobs`.
 */
export const makeJobProcess = <Table extends Jobs>(program: string) =>
  Effect.gen(function* () {
    let running: ReturnType<typeof startProcess> | undefined
    yield* Effect.addFinalizer(() => Effect.sync(() => running?.end()))

    const start = () => {
      const started = startProcess(program, () => {
        if (running === started) running = undefined
      })
      return started
    }
    return {
      run: <Name extends keyof Table & string>(name: Name, argument: Parameters<Table[Name]>[0]) =>
        Effect.callback<Awaited<ReturnType<Table[Name]>>, Error>((resume) => {
          running ??= start()
          const giveUp = running.ask(name, argument, resume as Done)
          return Effect.sync(giveUp)
        }),
    }
  })
