import { spawn } from 'node:child_process'
import { connectToPage, headlessArgs, rootDir } from './application'

/** The application without a window in a process of its own, which a test may kill. */
export async function startProgram(userData: string, environment: Record<string, string> = {}) {
  const env = { ...process.env, ...environment }
  const program = spawn('node', ['scripts/start.cjs', ...headlessArgs(userData)], {
    cwd: rootDir,
    env,
  })
  try {
    return { program, ...(await connectToPage(userData)) }
  } catch (error) {
    program.kill('SIGKILL')
    throw error
  }
}
