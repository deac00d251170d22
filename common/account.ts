import { z } from 'zod'
import { flag, listOf, text, textOrNull } from './checks'

/** Of the code that a computer shows while it waits to be signed in. */
export const LINK_CODE_LENGTH = 6

export const normalizeLinkCode = (typed: string): string =>
  typed
    .toUpperCase()
    .replace(/[^A-Z0-9]/g, '')
    .slice(0, LINK_CODE_LENGTH)

/** In two halves, as a computer shows it: "ABC-123". */
export const formatLinkCode = (code: string): string =>
  code.length > 3 ? `${code.slice(0, 3)}-${code.slice(3)}` : code

/** The other computer, found by the code that it shows. */
export const linkedDeviceClaim = z.object({ code: text, deviceName: textOrNull })
export type LinkedDeviceClaim = z.infer<typeof linkedDeviceClaim>

const team = z.object({
  teamId: text,
  name: text,
  /** The user's own; "owner" in a team of theirs. */
  role: text.catch(''),
  isActive: flag.catch(false),
})
export type Team = z.infer<typeof team>

export const myTeams = z.object({
  /** Of the active team. */
  name: text.catch(''),
  teams: listOf(team),
})
export type MyTeams = z.infer<typeof myTeams>
