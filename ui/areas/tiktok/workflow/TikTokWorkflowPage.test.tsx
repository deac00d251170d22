/*
 * Plays the seller's way through the TikTok workflow page against a fake host and checks what the
 * cards say. Each test first sets up the drafts and answers of the host, then opens the tool,
 * presses buttons by their label and polls the text of a card until it fits. The answers, the
 * files, the profiles and localStorage are shared between the tests, which is why they are set up
 * anew before each one. Texts are compared as they run together in the DOM, so a count may follow
 * a name without a space.
 */
import { act } from 'react'
import { beforeEach, expect, test, vi } from 'vitest'
import { defaultPostSettings, type TikTokLoginResult } from '../../../../common/tiktok'
import { answers, hostState } from '../../../gallery/fakeHost'
import { i18n } from '../../../i18n/i18n'
import { openTool, PROJECT_DIR, question, stepText } from '../../../testing/openTool'
import { press } from '../../../testing/press'
import { resetTikTokHost, tiktokAnswers, tiktokHost } from '../gallery/fakeTikTokHost'
import { sampleAccount } from '../gallery/sampleAccount'
import type { ComposeDraft } from '../work/composeDraft'
import { listProfiles, removeProfile, upsertProfile } from '../work/tiktokProfiles'

// The router loads them on demand, which may take longer than the tests wait.
await import('./TikTokWorkflowPage')
await import('../../../project/page/ProjectPage')

// The tests look for English texts and labels, so the language has to be set before a page is
// opened.
await i18n.changeLanguage('en')

beforeEach(() => {
  localStorage.clear()
  Object.assign(answers, tiktokAnswers)
  hostState.files.set(PROJECT_DIR, { url: '', size: 0 })
  // Clears out whatever profiles are still listed, so that each test begins with exactly shop_a
  // and shop_b.
  for (const { id } of listProfiles()) removeProfile(id)
  for (const name of ['shop_a', 'shop_b']) upsertProfile(sampleAccount(name)) // the latest comes first
})

/**
 * Without names this gives an empty draft with default settings, into which a test can put videos
 * of its own.
 */
const draftOf = (...names: string[]): ComposeDraft => ({
  videos: names.map((name) => {
    // The file is also made known to the fake host, so a draft never names a path that the host
    // lacks. For a1 that is /clips/a1.mp4, with the name a1 as its id.
    const path = `/clips/${name}.mp4`
    hostState.files.set(path, { url: '', size: 1 })
    return { id: name, path }
  }),
  caption: '',
  settings: defaultPostSettings(),
})

/** Agrees to what the user is asked. */
const agree = () =>
  act(async () =>
    [...document.querySelectorAll<HTMLElement>('[role=alertdialog] button')].at(-1)?.click(),
  )

test('a video that is only in the draft of another account moves over', async () => {
  const path = `${PROJECT_DIR}/videos/a1.mp4`
  const file = { name: 'a1.mp4', path, file_type: 'video', size: 1, modified_at: 0 } as const
  // The same file is listed as an output of the project and held in the draft of shop_a; that
  // overlap is what the dialog has to notice.
  answers.list_project_files = () => ({ inputs: [], outputs: [file] })
  hostState.files.set(path, { url: '', size: 1 })
  resetTikTokHost({ drafts: { shop_a: { ...draftOf(), videos: [{ id: 'a1', path }] } } })
  await openTool('tiktok-workflow')
  const videos = expect.poll(stepText('videos'))
  await videos.toContain('Videos · @shop_a (1)')
  await press('@shop_b0')
  await press('More options')
  await press('Add from other workflows')
  const row = () => document.querySelector<HTMLElement>('[role=dialog] li')
  await expect.poll(() => row()?.textContent).toContain('With @shop_a now, will move here')
  await act(async () => row()?.querySelector('input')?.click())
  await press('Add 1 video')
  // The one video has changed sides: shop_b goes from 0 to 1 and shop_a from 1 to 0. Had it been
  // copied, shop_a would still show 1.
  await videos.toMatch(/Videos · @shop_b \(1\).*@shop_b1.*@shop_a0.*a1\.mp4/)
})

test('of several accounts with videos, the seller leaves one out of a start', async () => {
  resetTikTokHost({ drafts: { shop_a: draftOf('a1'), shop_b: draftOf('b1', 'b2') } })
  await openTool('tiktok-workflow')
  const post = expect.poll(stepText('post'))
  await post.toContain('Will post 3 videos')
  // The input has no label of its own here; it is found as a later sibling of the labelled
  // element.
  const box = '[aria-label="Post the videos of @shop_b"] ~ input'
  await act(async () => document.querySelector<HTMLElement>(box)?.click())
  // Of 1 + 2 videos, the 2 of shop_b are left out, so 1 remains.
  await post.toContain('Will post 1 video')
  await press('Start upload')
  await expect.poll(stepText('results')).toMatch(/1 videoToday.*a1\.mp4/)
  // The account that was left out keeps its 2 videos in the draft. No polling is needed, as the
  // queue has already shown the start.
  expect(stepText('account')()).toMatch(/@shop_b2 videos/)
})

test('the seller sees when a posted video appears, and can have a cancelled one posted after all', async () => {
  // Holds the upload of a1 open until the test lets it finish, so that a2 stays waiting long
  // enough to be cancelled and posted again. A further call of post would put its own resolver
  // here, so this one has to be used while a1 is still the latest.
  let postFirst = () => {}
  const post = () =>
    new Promise<{ postUrl: null }>((resolve) => {
      postFirst = () => resolve({ postUrl: null })
    })
  resetTikTokHost({ drafts: { shop_a: draftOf('a1', 'a2') }, post })
  await openTool('tiktok-workflow')
  const queue = expect.poll(stepText('results'))
  await press('Start upload')
  await queue.toMatch(/2 videos · 1 waiting.*a1\.mp4.*Uploading.*a2\.mp4.*Waiting/)

  await press('Cancel this video: a2.mp4, @shop_a')
  await expect.poll(question).toContain("a2.mp4 won't be posted.")
  await agree()
  await queue.toMatch(/a2\.mp4.*Cancelled/)
  await press('Post again: a2.mp4, @shop_a')
  await queue.toMatch(/a2\.mp4.*Waiting/)

  postFirst()
  // The date is optional, as the time shown may fall on today or on another day. The single dot
  // before AM or PM accepts whichever kind of space the locale puts there.
  await queue.toMatch(/a1\.mp4@shop_a · On TikTok at (\w+ \d+, )?\d+:\d\d.[AP]MScheduled/)
})

test('while TikTok asks for a person, the seller is told where to answer', async () => {
  const [notify, show] = [vi.fn(), vi.fn()]
  answers['tiktok:window_notify'] = notify
  answers['tiktok:window_show'] = show
  resetTikTokHost({ drafts: { shop_a: draftOf('b1', 'b2') }, asksPerson: true })
  await openTool('tiktok-workflow')
  await press('Start upload')
  // The text stops before its ending because the notification is checked for this part alone,
  // while the button in the queue goes on with "that has opened."
  const request = 'TikTok wants to check that you are a person. Please answer in the window'
  await expect.poll(stepText('results')).toMatch(new RegExp(`b1.mp4.*${request}.*b2.mp4`))
  // The job id is made during the run and can't be known beforehand, so it is split off here and
  // later compared with the one whose window is shown.
  const [{ jobId, ...told }] = notify.mock.lastCall ?? []
  expect(told).toEqual({ title: 'shop_a', body: expect.stringContaining(request) })
  expect(notify).toHaveBeenCalledOnce()
  await press(`${request} that has opened.`)
  expect(show).toHaveBeenCalledExactlyOnceWith({ jobId })
})

test('each account whose login has expired says so once, and the user signs in right there', async () => {
  // Gets the resolver of the login once it has begun, so the test can look at the page during the
  // login and then complete it.
  let signIn = (_session: TikTokLoginResult) => {}
  answers['tiktok:profile_create_dir'] = ({ profileId }) => profileId
  answers['tiktok:profile_delete_dir'] = () => undefined
  answers['tiktok:profile_login'] = () =>
    new Promise((resolve) => {
      signIn = resolve
    })
  // This account is marked as expired before the start, while shop_a learns of it from the
  // rejected post, so both ways are covered.
  upsertProfile(sampleAccount('shop_b', { loginStatus: 'expired' }))
  resetTikTokHost({
    drafts: { shop_a: draftOf('c1'), shop_b: draftOf('d1', 'd2') },
    // The failure is told apart by the name of the error, which a plain Error would give as
    // "Error".
    post: () => Promise.reject(Object.assign(new Error(), { name: 'TikTokLoginExpired' })),
  })
  await openTool('tiktok-workflow')
  await press('Start upload')
  const queue = expect.poll(stepText('results'))
  const expired = 'Login expired - please log in againLogin'
  // The account added last comes first, hence shop_b before shop_a. It has two videos but is named
  // once.
  await queue.toContain(`@shop_b: ${expired}@shop_a: ${expired}`)
  // An expired login doesn't use up the videos: 1 + 2 are still waiting, none has failed.
  await queue.toContain('3 videos · 3 waiting')
  await expect.poll(stepText('account')).toMatch(/@shop_a.*Login expired/)

  // From here on a post neither fails nor ends, so the upload after the login stays visible.
  tiktokHost.post = () => new Promise(() => {})
  await press('Login')
  await queue.toMatch(
    /@shop_b: Log in to TikTok in the window that just opened.*Logging in…@shop_a/,
  )
  await act(async () => signIn({ username: 'shop_b', avatarUrl: null }))
  // Of the 3 videos d1 is now uploading, which leaves d2 and c1 waiting. The notice for shop_a
  // stays, as its login is still expired.
  await queue.toContain(`2 waiting@shop_a: ${expired}`)
  await queue.toMatch(/d1\.mp4.*Uploading/)
})

test('the seller sees whose voice is made by AI, and decides whether TikTok is told', async () => {
  const drafts = { shop_a: draftOf('a1', 'a2') }
  resetTikTokHost({ drafts, aiSpeech: ['/clips/a2.mp4'] })
  await openTool('tiktok-workflow')
  const settings = expect.poll(stepText('settings'))
  // Looks the input up afresh on every call, so a new render can't leave the test with an element
  // that has gone.
  const aiGenerated = () =>
    [...document.querySelectorAll('label')]
      .find(({ textContent }) => textContent === 'AI-generated content')
      ?.querySelector('input')
  await settings.toMatch(/a2\.mp4 has a voice made by AI\.The other videos are posted without/)
  expect(aiGenerated()?.checked).toBe(true)
  await act(async () => aiGenerated()?.click())
  // The end of the pattern matters: with the label off, the sentence about the other videos has to
  // be gone.
  await settings.toMatch(/a2\.mp4 has a voice made by AI\.$/)
  expect(aiGenerated()?.checked).toBe(false)
  await act(async () => aiGenerated()?.click())
  await settings.toMatch(/The other videos are posted without/)
  await press('Label them too')
  // The text is the same as with the label off, so the state of the box is what tells the two
  // cases apart.
  await settings.toMatch(/a2\.mp4 has a voice made by AI\.$/)
  expect(aiGenerated()?.checked).toBe(true)
})
