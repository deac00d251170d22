import { format } from 'date-fns'

export type NameProblem = 'empty' | 'tooLong' | 'invalid' | 'reserved' | 'duplicate'

/** The text that says it. */
export const NAME_PROBLEM_KEYS = {
  empty: 'projects.nameEmpty',
  tooLong: 'projects.nameTooLong',
  invalid: 'projects.invalidName',
  reserved: 'projects.reservedName',
  duplicate: 'projects.duplicateName',
} as const

/** Names that Windows keeps for devices, with any ending. */
const RESERVED = /^(con|prn|aux|nul|com[1-9]|lpt[1-9])(\.|$)/i

/** Input methods differ in how they write Vietnamese: "ế" may be one character, two or three. */
export const comparable = (text: string) => text.normalize().toLowerCase()

/** What is wrong with the name of a project, which is also that of its folder; null when nothing is. */
export function checkProjectName(name: string, existingNames: string[]): NameProblem | null {
  const wanted = name.trim()
  if (!wanted) return 'empty'
  if (wanted.length > 255) return 'tooLong'
  // A tab, for one, comes with what was copied from a table, and Windows refuses it.
  if (/[<>:/\\|?*"\p{Cc}]|\.\.|\.$/u.test(wanted)) return 'invalid'
  if (RESERVED.test(wanted)) return 'reserved'
  const isTaken = existingNames.some(
    (existing) => comparable(existing.trim()) === comparable(wanted),
  )
  return isTaken ? 'duplicate' : null
}

/** The time, written so that it may name a folder. */
export const defaultProjectName = (now = new Date()) => format(now, 'yyyy-MM-dd HH-mm-ss')
