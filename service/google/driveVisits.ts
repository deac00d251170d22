import type { Context } from 'hono'
import { LINK_SCHEME } from '../../common/product'
import { randomText, type SignedIn } from '../session'

/** A page on which the user connects a Drive or picks files, and then returns to the application. */
export interface DriveVisit {
  pageId: string
  /** Shows that an answer comes from the page. */
  formToken: string
  /** Its address has been used; from then on it opens only together with the `formToken`. */
  isOpen?: boolean
  userId: string
  step: 'connect' | 'pick'
  /** Whether files are to be picked after connecting. */
  picks?: boolean
  /** Of the files that can be picked; all where there are none. */
  mimeTypes?: string[]
  /** Milliseconds since the epoch. */
  expiresAt: number
  /** Brings the answer to the application. */
  link?: string
}

export type DriveVisits = ReturnType<typeof createDriveVisits>

const VALID_MS = 30 * 60_000

/** They end with the service, as does the application that waits for them. */
export function createDriveVisits() {
  const visits = new Map<string, DriveVisit>()
  return {
    /** Answers the address of its page. */
    start<Part>(
      c: Context<SignedIn<Part>>,
      asked: Pick<DriveVisit, 'step' | 'picks' | 'mimeTypes'>,
    ) {
      for (const { pageId, expiresAt } of visits.values()) {
        if (expiresAt < Date.now()) visits.delete(pageId)
      }
      const pageId = randomText()
      const userId = c.var.session.userId
      const expiresAt = Date.now() + VALID_MS
      visits.set(pageId, { ...asked, pageId, userId, expiresAt, formToken: randomText() })
      return new URL(`/google/${pageId}`, c.req.url).href
    },
    find(pageId: string) {
      const visit = visits.get(pageId)
      return visit && visit.expiresAt > Date.now() ? visit : null
    },
  }
}

export function endVisit(
  visit: DriveVisit,
  status: 'connected' | 'denied' | 'cancelled',
  picked: string[] = [],
) {
  visit.link = `${LINK_SCHEME}://drive?drive=${status}&picked=${picked.join(',')}`
}
