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
export type DrawnDialogs = Pick<Desktop, 'openDialog' | 'saveDialog' | 'messageBox'>

/** In the order in which they are tried. */
const dialogPrograms: { [platform in NodeJS.Platform]?: DialogProgram[] } = {
  linux: [zenity, kdialog],
  darwin: [osascript],
  win32: [windowsForms],
}

/** Without `programs`, the page draws all dialogs. */
export function createDialogs(programs: Programs | null, drawn: DrawnDialogs): DrawnDialogs {
  /** What was chosen, null when the user cancelled; undefined when no program showed the dialog. */
  async function show(commandFor: (program: DialogProgram) => Command | undefined) {
    if (!programs) return undefined
    for (const program of dialogPrograms[process.platform] ?? []) {
      const command = commandFor(program)
      if (!command) continue
      try {
        return program.answer(await programs.run(command))
      } catch (error) {
        log.info(`[dialog] ${command.program} showed nothing:`, (error as Error).message)
      }
    }
    return undefined
  }

  const dialogs: DrawnDialogs = {
    async openDialog(options) {
      const { startFolder } = options
      const known = startFolder && existsSync(startFolder) ? startFolder : undefined
      const chosen = await show((program) => program.open({ ...options, startFolder: known }))
      return chosen === undefined ? drawn.openDialog(options) : chosen
    },

    async saveDialog(options) {
      const defaultPath = options.defaultPath && inExistingFolder(options.defaultPath)
      const chosen = await show((program) => program.save({ ...options, defaultPath }))
      const path = chosen === undefined ? await drawn.saveDialog(options) : chosen?.[0]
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
      if (buttons.length !== 2 || !confirm || !cancel) return drawn.messageBox(box)
      const cancelIsDefault = defaultButton === cancelButton
      const question = { title, message, detail, confirm, cancel, cancelIsDefault }
      const answer = await show((program) => program.ask?.(question))
      if (answer === undefined) return drawn.messageBox(box)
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
