import { Effect } from 'effect'
import { runProgram } from '../lib/programs/runProgram'

/** The programs that the application starts get its own environment, in which some things would mislead them. */
export async function prepareEnvironment() {
  // That of the terminal. zenity would give its dialogs to it, and they would stay behind others or unseen.
  delete process.env.WINDOWID
  if (process.platform !== 'linux') return
  // Else these programs can't name a file such as "số 2.mp4", and the browser loads nothing from such a folder.
  const locale = Effect.runPromise(runProgram('locale', ['charmap']))
  const charset = await locale.then(({ stdout }) => stdout.trim()).catch(() => 'UTF-8')
  if (charset !== 'UTF-8') process.env.LC_ALL = 'C.UTF-8'
}
