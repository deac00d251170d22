import { format } from 'date-fns'
import { findNameFault, type NameFault } from '../../../../common/fileNames'
import { comparable } from '../../../kit/format'

export type NameProblem = NameFault | 'duplicate'

/** The text that says it. */
export const NAME_PROBLEM_KEYS = {
  empty: 'projects.nameEmpty',
  tooLong: 'projects.nameTooLong',
  invalid: 'projects.invalidName',
  reserved: 'projects.reservedName',
  duplicate: 'projects.duplicateName',
} as const

/** What is wrong with the name of a project, which is also that of its folder; null when nothing is. */
export function checkProjectName(name: string, existingNames: string[]): NameProblem | null {
  const wanted = name.trim()
  const fault = findNameFault(wanted)
  if (fault) return fault
  const isTaken = existingNames.some(
    (existing) => comparable(existing.trim()) === comparable(wanted),
  )
  return isTaken ? 'duplicate' : null
}

/** The time, written so that it may name a folder. */
export const defaultProjectName = (now = new Date()) => format(now, 'yyyy-MM-dd HH-mm-ss')
