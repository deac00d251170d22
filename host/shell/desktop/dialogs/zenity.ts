/*
 * Turns dialog requests into zenity command lines and its exit code and output into answers.
 * Cancelling has an exit code of its own, set through the environment, which must be checked
 * before other codes count as failures.
 */
import type { FileFilter } from '../../../../common/dialogs'
import type { Command } from '../programs'
import { type DialogProgram, dialogFailed, questionText } from './DialogProgram'
import { filePatterns, filterName } from './filters'

/** No path holds a double slash, so this parts any two. */
const SEPARATOR = '//:'
/** Without an exit code of its own, a cancelled dialog looks like one that never came up. */
const CANCELLED = 10

/**
 * Dropping what is not a string lets callers write an optional argument as a condition followed by
 * &&.
 */
const command = (...args: (string | false | undefined)[]): Command => ({
  program: 'zenity',
  args: args.filter((arg) => typeof arg === 'string'),
  env: { ZENITY_CANCEL: String(CANCELLED), ZENITY_ESC: String(CANCELLED) },
})

/**
 * Gives, for example, '--file-filter=Video | *.mp4 *.MP4'.
 */
const filterArgs = (filters: FileFilter[] = []) =>
  filters.map((filter) => `--file-filter=${filterName(filter)} | ${filePatterns(filter)}`)

export const zenity: DialogProgram = {
  // The slash after the start folder makes the dialog open inside it; without one, its last part
  // would be taken as a name to select in the parent.
  open: ({ title, directory, multiple, filters, startFolder }) =>
    command(
      '--file-selection',
      `--title=${title}`,
      directory && '--directory',
      multiple && '--multiple',
      `--separator=${SEPARATOR}`,
      startFolder && `--filename=${startFolder}/`,
      ...filterArgs(filters),
    ),
  save: ({ title, defaultPath, filters }) =>
    command(
      '--file-selection',
      '--save',
      '--confirm-overwrite',
      `--title=${title}`,
      defaultPath && `--filename=${defaultPath}`,
      ...filterArgs(filters),
    ),
  // Without --no-markup, characters such as < and & in the text would be read as markup.
  ask: (question) =>
    command(
      '--question',
      '--no-markup',
      '--icon-name=dialog-warning',
      `--title=${question.title}`,
      `--text=${questionText(question)}`,
      `--ok-label=${question.confirm}`,
      `--cancel-label=${question.cancel}`,
      question.cancelIsDefault && '--default-cancel',
    ),
  answer(end) {
    if (end.code === CANCELLED) return null
    if (end.code !== 0) throw dialogFailed(end)
    return end.stdout.replace(/\n$/, '').split(SEPARATOR)
  },
}
