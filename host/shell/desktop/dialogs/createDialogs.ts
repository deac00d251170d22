import { existsSync } from 'node:fs'
import { homedir } from 'node:os'
import { basename, dirname, extname, join } from 'node:path'
import type { FileFilter } from '../../../../common/dialogs'
import { log } from '../../../lib/log'
import type { Desktop } from '../../Shell'
import type { Command, Programs } from '../programs'
import type { DialogProgram } from './DialogProgram'
import { allowedExtensions } from './filters'
import { kdialog } from './kdialog'
import { osascript } from './osascript'
import { windowsForms } from './windowsForms'
import { zenity } from './zenity'

/** The dialogs that the page draws itself, for where the platform shows none. */
type DrawnDialogs = Pick<Desktop, 'openDialog' | 'saveDialog' | 'messageBox'>

/** The page beneath the platform's dialogs. */
export interface DialogPage extends DrawnDialogs {
  /**
   * Has it take no presses, but tell of them, until the returned function is called. `hasKeyboard` says
   * whether the dialog has taken that.
   */
  cover(onPress: (hasKeyboard: boolean) => void): () => void
  /** Aborted when it has gone, and with it whoever waits for an answer. */
  gone(): AbortSignal
}

/**
 * Within this time after an answer, the program ends, and so does a double click on its button, whose
 * second half would meet what lies beneath.
 */
const LONGEST_END_MS = 300

/** In the order in which they are tried. */
const dialogPrograms: { [platform in NodeJS.Platform]?: DialogProgram[] } = {
  linux: [zenity, kdialog],
  darwin: [osascript],
  win32: [windowsForms],
}

/** Without `programs`, the page draws all dialogs. */
export function createDialogs(programs: Programs | null, page: DialogPage): DrawnDialogs {
  /**
   * How the program ended that shows the dialog; null when the page went before. The dialog belongs to no
   * window, so a press beside it may put it behind the application's: started anew, it is in front again.
   */
  async function runInFront(programs: Programs, command: Command, staysInFront = false) {
    const gone = page.gone()
    for (;;) {
      const hidden = new AbortController()
      const uncover = page.cover((hasKeyboard) => {
        // One that never came up would leave the page covered.
        if (!staysInFront || !hasKeyboard) setTimeout(() => hidden.abort(), LONGEST_END_MS)
      })
      try {
        return await programs.run(command, { signal: AbortSignal.any([hidden.signal, gone]) })
      } catch (error) {
        if (gone.aborted) return null
        if (!hidden.signal.aborted) throw error
      } finally {
        setTimeout(uncover, LONGEST_END_MS)
      }
    }
  }

  /** What was chosen, null when the user cancelled; undefined when no program showed the dialog. */
  async function show(commandFor: (program: DialogProgram) => Command | undefined) {
    if (!programs) return undefined
    for (const program of dialogPrograms[process.platform] ?? []) {
      const command = commandFor(program)
      if (!command) continue
      try {
        const end = await runInFront(programs, command, program.staysInFront)
        return end && program.answer(end)
      } catch (error) {
        log.info(`[dialog] ${command.program} showed nothing:`, (error as Error).message)
      }
    }
    return undefined
  }

  const dialogs: DrawnDialogs = {
    async openDialog(options) {
      const { directory, startFolder: wished } = options
      const elsewhere = directory ? homedir() : undefined // some would show no folder at all
      const startFolder = wished && existsSync(wished) ? wished : elsewhere
      const chosen = await show((program) => program.open({ ...options, startFolder }))
      return chosen === undefined ? page.openDialog(options) : chosen
    },

    async saveDialog(options) {
      const defaultPath = options.defaultPath && inExistingFolder(options.defaultPath)
      const chosen = await show((program) => program.save({ ...options, defaultPath }))
      const path = chosen === undefined ? await page.saveDialog(options) : chosen?.[0]
      if (!path) return null
      const complete = withExtension(path, options.filters)
      // The user has agreed to overwrite the typed name at most, not the completed one.
      if (complete !== path && existsSync(complete))
        return dialogs.saveDialog({ ...options, defaultPath: complete })
      return complete
    },

    async messageBox(box) {
      const { title, message, detail, buttons, defaultButton, cancelButton } = box
      const confirmButton = 1 - cancelButton
      const [confirm, cancel] = [buttons[confirmButton], buttons[cancelButton]]
      if (buttons.length !== 2 || !confirm || !cancel) return page.messageBox(box)
      const cancelIsDefault = defaultButton === cancelButton
      const question = { title, message, detail, confirm, cancel, cancelIsDefault }
      const answer = await show((program) => program.ask?.(question))
      if (answer === undefined) return page.messageBox(box)
      return answer ? confirmButton : cancelButton
    },
  }
  return dialogs
}

const inExistingFolder = (path: string) =>
  existsSync(dirname(path)) ? path : join(homedir(), basename(path))

function withExtension(path: string, filters?: FileFilter[]) {
  const extensions = allowedExtensions(filters)
  const [first] = extensions
  const typed = extname(path).slice(1).toLowerCase()
  return !first || extensions.includes(typed) ? path : `${path}.${first}`
}
