import type { SidecarFailure, SidecarRequest } from './commands/tiktok/protocol'
import { sidecarMethods } from './commands/tiktok/studio/methods'
import { readLines } from './lib/programs/readLines'

// The program that opens the browser of one TikTok account, and answers the host line by line.

console.log = console.info = console.error // standard output is for answers

const say = (message: object, onSaid?: () => void) =>
  process.stdout.write(`${JSON.stringify(message)}\n`, onSaid)

const methods = sidecarMethods(say)

readLines(process.stdin, async (line) => {
  const { id, method, params }: SidecarRequest = JSON.parse(line)
  const onSaid = method === 'close' ? () => process.exit() : undefined
  try {
    const result = await methods[method](params as never)
    say({ id, ok: true, result: result ?? null }, onSaid)
  } catch (thrown) {
    const { name, message, reason }: SidecarFailure = thrown as Error
    say({ id, ok: false, error: { name, message, reason } }, onSaid)
  }
})
process.stdin.on('end', () => process.exit()) // the host is gone, and the browser ends with this
