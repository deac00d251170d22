/*
 * Runs the whole tool page against a fake host, to check which videos the menu marks as already
 * out with a title. The files, the name records that tie each result to its source, and the posted
 * and planned videos together form one small project. The fake answers, the account and the posts
 * are set up before the page opens. The test then reads two tabs of the dialog, adds the unmarked
 * video, and hands a marked one on without the menu.
 */
import { act } from 'react'
import { expect, test } from 'vitest'
import { defaultPostSettings } from '../../../../common/tiktok'
import { answers, hostState } from '../../../gallery/fakeHost'
import { projects } from '../../../gallery/sampleData'
import { i18n } from '../../../i18n/i18n'
import { baseName } from '../../../kit/format'
import { openTool, PROJECT_DIR, stepText } from '../../../testing/openTool'
import { press } from '../../../testing/press'
import { resetTikTokHost, tiktokAnswers } from '../gallery/fakeTikTokHost'
import { sampleAccount } from '../gallery/sampleAccount'
import { upsertProfile } from '../work/tiktokProfiles'
import { handVideosOn } from '../work/tiktokWork'

// The router loads them on demand, which may take longer than the tests wait.
await import('./TikTokWorkflowPage')
await import('../../../project/page/ProjectPage')

// The buttons and notes below are looked up by their English text.
await i18n.changeLanguage('en')

const at = (path: string) => `${PROJECT_DIR}/${path}`

/** What is there, and in which minute it was made. */
const FILES = {
  'videos/planned.mp4': 1,
  'videos/deleted.mp4': 1,
  'videos/not posted.mp4': 1,
  'videos/made anew.mp4': 9,
  'edited-videos/planned/1.mp4': 2,
  'edited-videos/planned/2.mp4': 2,
  'title-card/1.mp4': 3,
  'title-card/made anew.mp4': 3,
}

const source = (name: string, path: string) => ({ name, source: at(path) })
/**
 * Each record says which file a result was made from, so a title can lie two steps away:
 * videos/planned.mp4 led to edited-videos/planned/1.mp4, and that to title-card/1.mp4. Both
 * results of deleted.mp4 are absent from FILES, so only these records still connect it with its
 * post.
 */
const NAMES: Record<string, { name: string; source: string }[]> = {
  'edited-videos-names': [
    source('planned', 'videos/planned.mp4'),
    source('deleted', 'videos/deleted.mp4'),
  ],
  'title-card-names': [
    source('1.mp4', 'edited-videos/planned/1.mp4'),
    source('deleted.mp4', 'edited-videos/deleted/1.mp4'),
    source('made anew.mp4', 'videos/made anew.mp4'),
    source('not posted.mp4', 'videos/not posted.mp4'),
  ],
}

/**
 * Minute 10 is now: minute 9 lies 60,000 ms back and minute 1 nine minutes back.
 */
const timeOf = (minute: number) => Date.now() - (10 - minute) * 60_000

const post = (name: string) => ({
  id: name,
  profileId: 'shop_a',
  videoPath: at(`title-card/${name}`),
  videoName: name,
  caption: '',
  settings: defaultPostSettings(),
})

/**
 * The post dates from minute 5. That is after the title card of "made anew" in minute 3, but
 * before its source was made again in minute 9, which is why that source is expected without a
 * note.
 */
const posted = (name: string) => ({
  ...post(name),
  profileLabel: 'shop_a',
  videoIndex: 0,
  status: 'completed' as const,
  errorCode: null,
  errorReason: null,
  tiktokPostUrl: null,
  sourceKey: null,
  retries: 0,
  updatedAt: new Date(timeOf(5)).toISOString(),
})

test('a video whose titled one is posted or planned is only added by itself', async () => {
  Object.assign(answers, tiktokAnswers, {
    'draft:load': ({ name }: { name: string }) =>
      NAMES[name] ? JSON.stringify(NAMES[name]) : null,
    list_project_files: () => ({
      inputs: [],
      outputs: Object.entries(FILES).map(([path, minute]) => ({
        name: baseName(path),
        path: at(path),
        file_type: 'video',
        size: 1,
        modified_at: timeOf(minute),
      })),
    }),
  })
  hostState.files.set(PROJECT_DIR, { url: '', size: 0 })
  upsertProfile(sampleAccount('shop_a'))
  // Two titled videos are posted and one is planned, on a day so far off that it stays ahead of
  // the clock.
  resetTikTokHost({
    jobs: [posted('deleted.mp4'), posted('made anew.mp4')],
    plan: [{ ...post('1.mp4'), day: '2999-01-01', projectId: projects[0]?.id ?? '', createdAt: 0 }],
  })
  await openTool('tiktok-workflow')
  await press('More options')
  await press('Add from other workflows')
  // The size is cut from each row, so that only the name and a possible note are compared.
  const rows = () =>
    [...document.querySelectorAll('[role=dialog] li')].map(({ textContent }) =>
      textContent?.replace('0.00 MB', ''),
    )
  const note = 'Posted with a title, or about to be'
  await press('Batch videos')
  await expect
    .poll(rows)
    .toEqual(['not posted.mp4', 'made anew.mp4', `planned.mp4${note}`, `deleted.mp4${note}`])
  // Both files were cut from the same video, but only 1.mp4 has a title card, so 2.mp4 stays free.
  await press('Edited')
  expect(rows()).toEqual(['2.mp4', `1.mp4${note}`])
  // The count of 1 shows that the button for adding them all passes over the row with a note.
  await press('Add 1 video')
  await expect.poll(stepText('videos')).toMatch(/Videos · @shop_a \(1\).*2\.mp4/)

  // This way goes around the dialog, yet the step has to show the same note. It changes state
  // outside of a press, hence act.
  await act(() => handVideosOn(PROJECT_DIR, [at('videos/planned.mp4')]))
  await expect.poll(stepText('videos')).toContain(note)
})
