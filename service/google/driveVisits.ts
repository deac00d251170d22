import { LINK_SCHEME } from '../../common/product'
import type { Visit, Visits } from '../pages/visits'

interface DriveStep {
  step: 'connect' | 'pick'
  /** Whether files are to be picked after connecting. */
  picks?: boolean
  /** Of the files that can be picked; all where there are none. */
  mimeTypes?: string[]
  /** Brings the answer to the application. */
  link?: string
}

/** A page on which the user connects a Drive or picks files, and then returns to the application. */
export type DriveVisit = Visit & DriveStep
export type DriveVisits = Visits<DriveStep>

export function endVisit(
  visit: DriveVisit,
  status: 'connected' | 'denied' | 'cancelled',
  picked: string[] = [],
) {
  visit.link = `${LINK_SCHEME}://drive?drive=${status}&picked=${picked.join(',')}`
}
