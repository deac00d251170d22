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
export interface LinkedDeviceClaim {
  code: string
  deviceName: string | null
}

export interface Team {
  teamId: string
  name: string
  /** The user's own; "owner" in a team of theirs. */
  role: string
  isActive: boolean
}

export interface MyTeams {
  /** Of the active team. */
  name: string
  teams: Team[]
}
