import { type ChildProcess, spawn } from 'node:child_process'

/**
 * Reads "+<id>" when a program starts and "-<id>" when it has ended. Its input ends with the host,
 * however that ends; what still runs then would encode at full power for nobody.
 */
const WATCH = `
trap '' HUP INT TERM
running=' '
while read -r change; do
  id=\${change#?}
  case $change in
    +*) running="$running$id " ;;
    -*) running="\${running%% $id *} \${running#* $id }" ;;
  esac
done
kill -KILL $running 2>/dev/null`

let watcher: ChildProcess | undefined

/** Has a program killed when the host is. The answer is to be called once the program has ended. */
export function endWithHost(processId: number) {
  if (process.platform === 'win32') return () => {} // there the system does it
  watcher ??= startWatcher()
  const { stdin } = watcher
  stdin?.write(`+${processId}\n`)
  return () => void stdin?.write(`-${processId}\n`)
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
