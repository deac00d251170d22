/*
 * Tests the queue table inside the whole older screen, with the fake host giving the plan. Ten
 * posts planned for one day spread over two pages, and cancelling the day from the second page
 * must take away those on the first as well.
 */
import { act } from 'react'
import { beforeEach, expect, test } from 'vitest'
import { dayKeyOf, defaultPostSettings } from '../../../../common/tiktok'
import { answers, hostState } from '../../../gallery/fakeHost'
import { olderScreen } from '../../../gallery/olderScreen'
import { SampleApp } from '../../../gallery/SampleApp'
import { projects } from '../../../gallery/sampleData'
import { i18n } from '../../../i18n/i18n'
import { PROJECT_DIR, question } from '../../../testing/openTool'
import { press } from '../../../testing/press'
import { render } from '../../../testing/render'
import { resetTikTokHost, tiktokAnswers } from '../gallery/fakeTikTokHost'
import { sampleAccount } from '../gallery/sampleAccount'
import { daysLater } from '../work/schedule'
import { upsertProfile } from '../work/tiktokProfiles'
import { TikTokUploaderPage } from './TikTokUploaderPage'

await i18n.changeLanguage('en')

beforeEach(() => {
  localStorage.clear()
  // Puts the TikTok answers over the general ones of the fake host, so the app's calls reach
  // tiktokHost.
  Object.assign(answers, tiktokAnswers)
  hostState.files.set(PROJECT_DIR, { url: '', size: 0 })
  // The id equals the username, which is what the planned posts below give as their profileId.
  upsertProfile(sampleAccount('shop_a'))
})

const TOMORROW = new Date(daysLater(Date.now(), 1))

/**
 * The day and the settings come from the same date, so that all the entries fall under one day in
 * the table.
 */
const planned = (name: string) => ({
  id: name,
  profileId: 'shop_a',
  videoPath: `/clips/${name}`,
  videoName: name,
  caption: '',
  settings: defaultPostSettings(TOMORROW),
  projectId: 'p1',
  createdAt: 0,
  day: dayKeyOf(TOMORROW),
})

const table = () => document.querySelector('table')?.textContent

test('a whole day is cancelled, also what stands on other pages, once the user agrees', async () => {
  // Ten are enough for a second page, as the first one ends with 8.mp4.
  const names = Array.from({ length: 10 }, (_, index) => `${index + 1}.mp4`)
  resetTikTokHost({ plan: names.map(planned) })
  await render(
    <SampleApp
      path={`/projects/${projects[0]?.id}/tiktok-workflow`}
      screens={olderScreen('tiktok-workflow', TikTokUploaderPage)}
      user={null}
      projects={projects}
    />,
  )
  await expect.poll(table).toMatch(/10 video\(s\).*8\.mp4/)
  expect(table()).not.toContain('9.mp4')
  await press('2')
  // The heading still counts all ten videos of the day, though this page lists only two of them.
  expect(table()).toMatch(/10 video\(s\).*9\.mp4.*10\.mp4/)

  await press('Cancel this day')
  await expect.poll(question).toContain("10 videos scheduled for this day won't be posted.")
  // Asking alone must not remove anything yet.
  expect(table()).toContain('9.mp4')
  // The button that agrees is the last one in the question, so it is found by its place and not by
  // its words.
  await act(async () =>
    [...document.querySelectorAll<HTMLElement>('[role=alertdialog] button')].at(-1)?.click(),
  )
  // An empty queue shows that the eight posts of the first page went too, not just the two in
  // view.
  await expect.poll(table).toContain('No videos in the queue yet.')
})
