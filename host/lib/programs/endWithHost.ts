import { type ChildProcess, spawn } from 'node:child_process'

/**
 * Reads the ids of all running programs whenever they change. Its input ends with the host, however
 * that ends; what still runs then would encode at full power for nobody.
 */
const WATCH = `
trap '' HUP INT TERM
running=
while read -r ids; do running=$ids; done
kill -KILL $running 2>/dev/null`

const running = new Set<number>()
let watcher: ChildProcess | undefined

/** Has a program killed when the host is. The answer is to be called once the program has ended. */
export function endWithHost(processId: number) {
  if (process.platform === 'win32') return () => {} // there the system does it
  running.add(processId)
  tellWatcher()
  return () => {
    running.delete(processId)
    tellWatcher()
  }
}

function tellWatcher() {
  watcher ??= startWatcher()
  watcher.stdin?.write(`${[...running].join(' ')}\n`)
}

function startWatcher() {
  const started = spawn('/bin/sh', ['-c', WATCH], { stdio: ['pipe', 'ignore', 'ignore'] })
  started
    .on('error', () => {})
    .on('exit', () => {
      watcher = undefined
    })
  started.stdin.on('error', () => {})
  started.unref()
  return started
}
