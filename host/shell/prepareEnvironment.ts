import { Effect } from 'effect'
import { runProgram } from '../lib/programs/runProgram'

/** Takes from the application's own environment what misleads the programs that it starts. */
export async function prepareEnvironment() {
  // The terminal's window. zenity would give its dialogs to that, behind the application's or unseen.
  delete process.env.WINDOWID
  if (process.platform !== 'linux') return
  // Else these programs can't name a file such as "số 2.mp4", and the browser loads nothing from such a folder.
  const locale = Effect.runPromise(runProgram('locale', ['charmap']))
  const charset = await locale.then(({ stdout }) => stdout.trim()).catch(() => 'UTF-8')
  if (charset !== 'UTF-8') process.env.LC_ALL = 'C.UTF-8'
}
