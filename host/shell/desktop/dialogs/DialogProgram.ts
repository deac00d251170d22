import type { ProgramEnd } from '../../../lib/programs/runProgram'
import type { MessageBox, OpenDialog, SaveDialog } from '../../Shell'
import type { Command } from '../programs'

/** A program of the platform that shows dialogs. */
export interface DialogProgram {
  open(dialog: OpenDialog): Command
  save(dialog: SaveDialog): Command
  ask?(question: Question): Command
  /** Its dialogs stay in front of the application's window, also when the user presses that. */
  staysInFront?: boolean
  /** What was chosen, null when the user cancelled. Throws when the dialog never came up. */
  answer(end: ProgramEnd): string[] | null
}

/** A message box with one button beside the cancel button. */
export interface Question extends Pick<MessageBox, 'title' | 'message' | 'detail'> {
  confirm: string
  cancel: string
  cancelIsDefault: boolean
}

export const questionText = ({ message, detail }: Question) =>
  [message, detail].filter(Boolean).join('\n\n')

export const dialogFailed = ({ code, signal, stderr }: ProgramEnd) =>
  new Error(`it ended with ${signal ?? code}: ${stderr.trim()}`)
