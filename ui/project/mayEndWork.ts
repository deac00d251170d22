import { createAtom } from '@xstate/store-react'
import type { ParseKeys } from 'i18next'
import { isAllSaved } from './backgroundSaves'
import { losses, resumptions } from './work'

/** What closes the open project, and ends its work. */
export type Ending = 'otherProject' | 'openAgain' | 'signOut' | 'sessionEnd' | 'update' | 'quit'

export interface LeaveQuestion {
  ending: Ending
  losses: ParseKeys[]
  answer(mayEnd: boolean): void
}

/** What the user is asked at this moment. */
export const leaveQuestion = createAtom<LeaveQuestion | null>(null)

/**
 * Whatever would end the work of the open project asks here first. Where nothing is lost it answers
 * by itself, but for the end of the application. `otherLoss` is what to say when something else runs.
 */
export async function mayEndWork(
  ending: Ending,
  otherLoss: ParseKeys | null = null,
): Promise<boolean> {
  const endsPage = ending === 'update' || ending === 'quit' // else it goes on saving
  const isSaved = !endsPage || (await isAllSaved())
  const ofProject: ParseKeys[] =
    ending === 'quit' ? [...resumptions(), 'settings.quitConfirmMessage'] : losses()
  const lost = ofProject.length === 0 && otherLoss ? [otherLoss] : ofProject
  if (!isSaved) lost.unshift('saving.loss')
  if (lost.length === 0) return true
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
