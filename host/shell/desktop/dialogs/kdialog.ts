import { homedir } from 'node:os'
import type { FileFilter } from '../../../../common/dialogs'
import type { Command } from '../programs'
import { type DialogProgram, dialogFailed } from './DialogProgram'
import { filePatterns, filterName } from './filters'

const command = (title: string, ...args: string[]): Command => ({
  program: 'kdialog',
  args: [`--title=${title}`, ...args],
})

const filterText = (filters: FileFilter[] = []) =>
  filters.map((filter) => `${filterName(filter)} (${filePatterns(filter)})`).join('\n')

/** It can't make the cancel button the default one, so it asks no questions. */
export const kdialog: DialogProgram = {
  open({ title, directory, multiple, filters, startFolder = homedir() }) {
    if (directory) return command(title, '--getexistingdirectory', startFolder)
    const several = multiple ? ['--multiple', '--separate-output'] : []
    return command(title, ...several, '--getopenfilename', startFolder, filterText(filters))
  },
  save: ({ title, defaultPath = homedir(), filters }) =>
    command(title, '--getsavefilename', defaultPath, filterText(filters)),
  answer(end) {
    if (end.code === 1) return null
    if (end.code !== 0) throw dialogFailed(end)
    // One path a line; a name may hold a line break too, but every path starts with a slash.
    return end.stdout.replace(/\n$/, '').split(/\n(?=\/)/)
  },
}
