import { createAtom } from '@xstate/store-react'
import type { ParseKeys } from 'i18next'
import { losses } from './work'

/** What closes the open project, and ends its work. */
export type Ending = 'otherProject' | 'signOut' | 'sessionEnd' | 'update' | 'quit'

export interface LeaveQuestion {
  ending: Ending
  losses: ParseKeys[]
  answer(mayEnd: boolean): void
}

/** What the user is asked at this moment. */
export const leaveQuestion = createAtom<LeaveQuestion | null>(null)

/**
 * Whatever would end the work of the open project asks here first. Where nothing is lost it answers
 * at once, but for the end of the application. `otherLoss` is what to say when something else runs.
 */
export function mayEndWork(ending: Ending, otherLoss: ParseKeys | null = null): Promise<boolean> {
  const ofProject = losses()
  const lost = ofProject.length === 0 && otherLoss ? [otherLoss] : ofProject
  if (lost.length === 0 && ending !== 'quit') return Promise.resolve(true)
  leaveQuestion.get()?.answer(false)
  return new Promise((resolve) => {
    leaveQuestion.set({
      ending,
      losses: lost,
      answer(mayEnd) {
        leaveQuestion.set(null)
        resolve(mayEnd)
      },
    })
  })
}
