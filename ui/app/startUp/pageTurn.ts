import type { OtherPage, Turn } from '../../../common/bridge'
import { onHostEvent, takeTurn } from '../../client/ipcClient'
import { isAllSaved, isSaveFailing } from '../../project/backgroundSaves'
import { losses } from '../../project/work'

/** For the next load of this tab: how it is to begin, or that another page has taken its place. */
const KEY = 'quorvane:page-turn'

/** Why this page doesn't begin; `replaced` when the user went on elsewhere. */
export type Waiting = OtherPage | 'replaced'

/** Only one page of the application works at a time. Answers null when it is this one. */
export async function beginTurn(): Promise<Waiting | null> {
  const noted = sessionStorage.getItem(KEY) as Turn | 'replaced' | null
  sessionStorage.removeItem(KEY)
  const turn = noted === null || noted === 'replaced' ? 'ifFree' : noted
  const other = await takeTurn(turn).catch(() => null) // the bridge itself says what is wrong
  if (other) return noted === 'replaced' ? noted : other

  onHostEvent('page:ending', async () => {
    if (!(await isAllSaved())) return 'unsaved'
    return losses().length > 0 ? 'busy' : undefined
  })
  onHostEvent('app:quitting', isAllSaved)
  const askFirst = (event: Event) => isSaveFailing.get() && event.preventDefault()
  addEventListener('beforeunload', askFirst) // by which the browser asks before it closes the tab
  onHostEvent('page:replaced', () => {
    removeEventListener('beforeunload', askFirst) // the host takes nothing of this page any more
    loadAgain('replaced')
  })
  return null
}

/** All that this page knows may be outdated when its turn comes. */
export function loadAgain(noted: Turn | 'replaced'): void {
  sessionStorage.setItem(KEY, noted)
  location.reload()
}
