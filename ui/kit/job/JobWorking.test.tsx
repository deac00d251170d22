/*
 * Checks, under a faked clock, that the estimate `JobWorking` shows starts anew when the job moves
 * to another part.
 */
import { createAtom, useAtom } from '@xstate/store-react'
import { act } from 'react'
import { expect, test, vi } from 'vitest'
import '../../i18n/i18n'
import { render } from '../../testing/render'
import { JobWorking } from './JobWorking'

const progress = createAtom({ part: 'clips', percent: 0 })

const Job = () => (
  <JobWorking
    {...useAtom(progress)}
    done={0}
    total={500}
    unit=""
    step=""
    cancel=""
    isCancelling={false}
    onCancel={() => {}}
  />
)

test('the time left goes by the pace of the part that the job is at', async () => {
  vi.useFakeTimers({ toFake: ['performance'] })
  const { firstChild: job } = await render(<Job />)
  const after5s = async (part: string, percent: number) => {
    vi.advanceTimersByTime(5000)
    await act(async () => progress.set({ part, percent }))
    return /~\d+/.exec(job?.textContent ?? '')?.[0]
  }
  // 75 percent in 5 s leaves 25, so 5 / 75 * 25 = 1.67 s, rounded up.
  expect(await after5s('clips', 75)).toBe('~2')
  expect(await after5s('videos', 80)).toBeUndefined()
  // Counted from 80, not from 0: 2 percent in 5 s leaves 18, so 5 / 2 * 18 = 45 s.
  expect(await after5s('videos', 82)).toBe('~45')
})
