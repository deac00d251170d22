/*
 * Builds the osascript commands for the macOS dialogs and reads their answers. Each method packs a
 * dialog name, its arguments and a start folder into JSON, which one fixed script parses and
 * carries out. Choices come back as a JSON list and a cancelled dialog as null.
 */
import { basename, dirname } from 'node:path'
import { type DialogProgram, dialogFailed } from './DialogProgram'
import { allowedExtensions } from './filters'

const SCRIPT = `
function run([text]) {
  const { dialog, args, folder } = JSON.parse(text)
  const app = Application.currentApplication()
  app.includeStandardAdditions = true
  app.activate()
  if (folder) args[0].defaultLocation = Path(folder)
  try {
    const chosen = app[dialog](...args)
    return JSON.stringify([chosen].flat().map(String))
  } catch (error) {
    if (error.errorNumber === -128) return 'null' // cancelled
    throw error
  }
}`

const command = (data: { dialog: string; args: unknown[]; folder?: string }) => ({
  program: 'osascript',
  args: ['-l', 'JavaScript', '-e', SCRIPT, JSON.stringify(data)],
})

export const osascript: DialogProgram = {
  open({ title, directory, multiple, filters, startFolder: folder }) {
    const options = { withPrompt: title, multipleSelectionsAllowed: multiple }
    if (directory) return command({ dialog: 'chooseFolder', args: [options], folder })
    const extensions = allowedExtensions(filters)
    // JSON.stringify drops an undefined field, so without extensions the dialog gets no type limit
    // at all instead of an empty list.
    const ofType = extensions.length > 0 ? extensions : undefined
    return command({ dialog: 'chooseFile', args: [{ ...options, ofType }], folder })
  },
  // For '/clips/a.mp4' the dialog starts in '/clips' with 'a.mp4' filled in.
  save: ({ title, defaultPath }) =>
    command({
      dialog: 'chooseFileName',
      args: [{ withPrompt: title, defaultName: defaultPath && basename(defaultPath) }],
      folder: defaultPath && dirname(defaultPath),
    }),
  ask: ({ message, detail, confirm, cancel, cancelIsDefault }) =>
    command({
      dialog: 'displayAlert',
      args: [
        message,
        {
          message: detail,
          as: 'warning',
          buttons: [cancel, confirm],
          defaultButton: cancelIsDefault ? cancel : confirm,
          cancelButton: cancel,
        },
      ],
    }),
  // Cancelling also ends with code 0, since the script catches error -128 and returns 'null'.
  answer(end) {
    if (end.code !== 0) throw dialogFailed(end)
    return JSON.parse(end.stdout)
  },
}
