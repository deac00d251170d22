import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { open } from 'node:fs/promises'

/** Runs a program that goes on when the application ends. What it prints goes to a file. */
export async function runOnItsOwn(program: string, args: string[], outputFile: string) {
  const output = await open(outputFile, 'w')
  try {
    const child = spawn(program, args, {
      detached: true,
      stdio: ['ignore', output.fd, output.fd],
      windowsHide: true,
    })
    const [code, signal] = await once(child, 'exit')
    return code ?? signal
  } finally {
    await output.close()
  }
}
