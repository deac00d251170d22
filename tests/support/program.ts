import { spawn } from 'node:child_process'
import { connectToPage, freePort, rootDir } from './application'

/** The application without a window in a process of its own, which a test may kill. */
export async function startProgram(userData: string, environment: Record<string, string> = {}) {
  const port = await freePort()
  const args = ['--headless', `--user-data=${userData}`, `--devtools-port=${port}`]
  const env = { ...process.env, ...environment }
  const program = spawn('node', ['scripts/start.cjs', ...args], { cwd: rootDir, env })
  try {
    return { program, ...(await connectToPage(port)) }
  } catch (error) {
    program.kill('SIGKILL')
    throw error
  }
}
