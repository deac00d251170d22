/*
 * Walks through the whole page in a rendered sample app: list, form, generating, result, and a
 * fresh start. It guards that finishing a batch keeps the clips in their pools and that removing
 * them takes a second agreement. The steps depend on each other, as each press needs the screen
 * that the one before it led to.
 */
import { beforeEach, expect, test } from 'vitest'
import { answers, hostState } from '../../../gallery/fakeHost'
import { olderScreen } from '../../../gallery/olderScreen'
import { SampleApp } from '../../../gallery/SampleApp'
import { projects } from '../../../gallery/sampleData'
import { i18n } from '../../../i18n/i18n'
import { workIn } from '../../../project/work'
import { PROJECT_DIR, question } from '../../../testing/openTool'
import { press } from '../../../testing/press'
import { render } from '../../../testing/render'
import { videoAnswers, videoWork } from '../gallery/fakeVideoHost'
import { EMPTY_POOLS, newPoolItems } from '../work/pools'
import { videoWork as work } from '../work/videoWork'
import { VideoGeneratorPage } from './VideoGeneratorPage'

await i18n.changeLanguage('en')

beforeEach(() => {
  localStorage.clear()
  Object.assign(answers, videoAnswers)
  hostState.files.set(PROJECT_DIR, { url: '', size: 0 })
})

const text = () => document.querySelector('[data-slot=header-content]')?.textContent
/**
 * Reads the pools of the open project's own actor, not the screen. Without open work it gives an
 * empty list.
 */
const clips = () =>
  Object.values(workIn(PROJECT_DIR, work)?.mediaPoolRef.getSnapshot().context.pools ?? {}).flat()

test('the clips stay until the user starts fresh, and agrees to it', async () => {
  const three = (name: string) => newPoolItems([1, 2, 3].map((n) => `/clips/${name}${n}.mp4`))
  videoWork.pools = { ...EMPTY_POOLS, vOpen: three('a'), vBody: three('b'), vEnd: three('c') }
  await render(
    <SampleApp
      path={`/projects/${projects[0]?.id}/video-workflow`}
      screens={olderScreen('video-workflow', VideoGeneratorPage)}
      user={null}
      projects={projects}
    />,
  )
  await press('Create video')
  await press('Back to list')
  await press('Create video')
  await expect.poll(text).toContain('Up to')
  await press('Create video')
  await press('Generate 10 Videos')
  await expect.poll(text).toContain('Output - 10 videos')
  await press('Got it') // the tip on posting them
  await press('Create new video')
  await press('Start FreshRemove all media and normalized files')
  await expect.poll(question).toContain('Remove all media?')
  // Three clips in three sections make 9. The question is on the screen, but nothing may be
  // removed before it is answered.
  expect(clips()).toHaveLength(9)
  await press('Start Fresh')
  await expect.poll(text).toContain('Add video to all 3 parts')
  expect(clips()).toEqual([])
})
