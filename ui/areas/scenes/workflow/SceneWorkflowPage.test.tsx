/*
 * Tests the scene workflow through the whole sample app, with a fake host in place of the real
 * one. Each test prepares the host's draft, files or problems, opens the tool, presses buttons by
 * their names and reads the text of the steps. Since saving and rendering take time, the first
 * check after an action polls; those that follow it can read at once. The host's state is shared
 * by the tests, so it is reset before each.
 */
import { createMemoryHistory } from '@tanstack/react-router'
import { act } from 'react'
import { beforeEach, expect, test, vi } from 'vitest'
import { DEFAULT_SCENE_EDITS } from '../../../../common/scenes/edits'
import { areaRoutes } from '../../../app/routes'
import { answers, hostState } from '../../../gallery/fakeHost'
import { SampleApp } from '../../../gallery/SampleApp'
import { projects } from '../../../gallery/sampleData'
import { i18n } from '../../../i18n/i18n'
import { openTool, PROJECT_DIR, question, stepText } from '../../../testing/openTool'
import { press } from '../../../testing/press'
import { render } from '../../../testing/render'
import { cutAt, resetSceneHost, savedClip, sceneAnswers, sceneHost } from '../gallery/fakeSceneHost'

// The router loads them on demand, which may take longer than the tests wait.
await import('./SceneWorkflowPage')
await import('../../videos/workflow/VideoWorkflowPage')
await import('../../../project/page/ProjectPage')

// The tests look for buttons and texts by their English wording.
await i18n.changeLanguage('en')

beforeEach(() => {
  vi.spyOn(console, 'error').mockReturnValue()
  localStorage.clear()
  // Puts back the usual answers, as some tests replace `scene_split` with one that waits or never
  // ends.
  Object.assign(answers, sceneAnswers)
  resetSceneHost()
  hostState.files.set(PROJECT_DIR, { url: '', size: 0 })
})

/**
 * With one cut, a video makes two clips, and it counts as edited.
 */
const cut = (name: string) => ({ name, cuts: cutAt(4) })
/**
 * Without cuts, a video makes a single file and counts as not edited.
 */
const whole = (name: string) => ({ name, cuts: null })

/** Opens a project with these videos. */
async function open(...videos: (ReturnType<typeof cut> | ReturnType<typeof whole>)[]) {
  keep(...videos)
  await openTool('scene-workflow')
}

/**
 * Writes the draft that the app will load, without opening anything. Each path also needs an entry
 * among the host's files, or the video would be in the draft but not on the disk.
 */
function keep(...videos: (ReturnType<typeof cut> | ReturnType<typeof whole>)[]) {
  sceneHost.draft = {
    version: 1,
    videos: videos.map(({ name, cuts }) => {
      const path = `/clips/${name}.mp4`
      hostState.files.set(path, { url: '', size: 1 })
      return { path, baseName: name, cuts, durationSecs: 12, edits: DEFAULT_SCENE_EDITS }
    }),
  }
}

test('the user saves what they have edited, and reads what is missing and why', async () => {
  sceneHost.problems = { 'b.mp4': { problem: 'DAMAGED' } }
  // The edited videos are a and b, with two clips each, which gives the 2 videos and 4 files
  // below. The other two make up the "not edited yet" of the question. As b is damaged, a alone is
  // saved, into 2 files.
  await open(cut('a'), whole('c'), cut('b'), whole('d'))
  await expect.poll(stepText('export')).toContain('Exports 2 videos into 4 files.')
  await press('Export videos')
  await expect.poll(question).toContain('2 videos not edited yet')
  expect(question()).toContain('Save all 4 videos anyway')
  await press('Save 2 edited videos')
  await expect.poll(stepText('results')).toContain('Saved 1 video into 2 files')
  expect(stepText('results')()).toContain('b: This file is damaged')
  expect(stepText('next')()).toContain('Use the 2 new videos in:')
})

// First both videos are tried and b fails, so a drops out of what is left: 1 video into 1 file,
// since b has no cuts. The second attempt starts straight from the button that saves the rest,
// with no question in between.
test('what nobody has edited and has failed is made with one press', async () => {
  sceneHost.problems = { 'b.mp4': { problem: 'FILE_IN_USE' } }
  await open(cut('a'), whole('b'))
  await press('Export videos')
  await press('Save all 2 videos anyway')
  await expect.poll(stepText('results')).toContain('Close it there, then try again')
  expect(stepText('export')()).toContain('Exports 1 video into 1 file. 1 other')
  // The file is free again, so the next attempt can succeed.
  sceneHost.problems = {}
  await press('Save 1 video anyway')
  await expect.poll(stepText('results')).toContain('Saved 1 video into 1 file')
  expect(stepText('export')()).toContain('All 2 videos are exported')
})

test('the keyboard stays at the results when the user cancels an export', async () => {
  // A promise that never settles keeps the export running until the user cancels it.
  answers.scene_split = () => new Promise(() => {})
  await open(cut('a'))
  await expect.poll(stepText('export')).toContain('Exports 1 video')
  await press('Export videos')
  await expect.poll(stepText('results')).toContain('Cancel export')
  // Starting the export has moved the focus to the results. The cancel button in there goes away
  // when it is pressed, and without care the focus would fall back to the body of the page.
  const results = document.activeElement
  results?.querySelector('button')?.focus()
  await press('Cancel export')
  expect(document.activeElement).toBe(results)
})

test('an export that ends while the user is elsewhere waits for them', async () => {
  keep(cut('a'))
  // The promise runs its function at once, so `goOn` is the real resolver before anything can call
  // it. The empty function is there for the type.
  let goOn = () => {}
  const pause = new Promise<void>((resolve) => {
    goOn = resolve
  })
  // Taken from `sceneAnswers`, so that after the pause the export gets its usual answer.
  const split = sceneAnswers.scene_split
  answers.scene_split = (request) => pause.then(() => split?.(request) ?? { clips: [] })
  const tool = `/projects/${projects[0]?.id}/scene-workflow`
  const history = createMemoryHistory({ initialEntries: [tool] })
  await render(<SampleApp history={history} projects={projects} screens={areaRoutes} user={null} />)
  await expect.poll(stepText('export')).toContain('Exports 1 video')
  await press('Export videos')
  await act(async () => history.push('/projects'))
  // Makes sure that the workflow is off the screen before the export may go on; otherwise the test
  // would prove nothing about work in the background.
  await expect.poll(stepText('export')).toBeUndefined()
  goOn()
  await expect.poll(() => sceneHost.clips.length).toBe(2)
  // The draft is written while no screen shows the workflow. On return, the export step can tell
  // from it that the video is done.
  await expect.poll(() => sceneHost.draft?.videos[0]?.exported?.files.length).toBe(2)
  await act(async () => history.push(tool))
  await expect.poll(stepText('results')).toContain('Saved 1 video into 2 files')
  expect(stepText('export')()).toContain('This video is exported, and nothing has changed since.')
})

test.each([
  ['Import main video', ['vBody']],
  ['Intro, body and outro', ['vOpen', 'vBody', 'vEnd']],
])('clips that were saved go on to the batch of videos: "%s"', async (place, filled) => {
  // A clip saved earlier is enough here; the list of videos itself stays empty.
  sceneHost.clips = [savedClip(`${PROJECT_DIR}/edited-videos/a/a-scene-001.mp4`)]
  await open()
  await expect.poll(stepText('results')).toContain('Saved videos (1)')
  await press('Add to')
  await press(place)
  await expect.poll(stepText('vBody')).toContain('a-scene-001.mp4')
  const pools = ['vOpen', 'vBody', 'vEnd']
  // Comparing the whole list of pools also proves that the clip did not land in one that wasn't
  // chosen.
  expect(pools.filter((pool) => stepText(pool)()?.includes('a-scene-001.mp4'))).toEqual(filled)
})

// The way in the other direction: one finished video of the batch becomes the first of 30 that the
// scene workflow takes.
test('videos of a batch go on to be cut', async () => {
  sceneHost.clips = [savedClip(`${PROJECT_DIR}/videos/video_1.mp4`)]
  await openTool('video-workflow')
  await expect.poll(stepText('next')).toContain('Video Editing Workflow')
  await press('Use: Video Editing Workflow')
  await expect.poll(stepText('videos')).toMatch(/Videos \(1\/30\).*video_1.mp4/)
})

test('started over, the workflow hides the clips and forgets the videos', async () => {
  sceneHost.clips = [savedClip(`${PROJECT_DIR}/edited-videos/a/a-scene-001.mp4`)]
  await open(cut('a'))
  await expect.poll(stepText('results')).toContain('Saved videos (1)')
  await press('New')
  await press('Start over')
  await expect.poll(stepText('results')).toContain('Exported videos show up here.')
  expect(stepText('videos')()).toContain('Videos (0/30)')
  // The draft has to be empty as well, or the videos would be back the next time the project is
  // opened.
  expect(sceneHost.draft?.videos).toEqual([])
})

// b has no edits and goes with one press, which leaves 1 of 30. a has a cut that would be lost, so
// it takes a second press to confirm.
test('only a video with edits is not removed at once', async () => {
  await open(cut('a'), whole('b'))
  await press('Remove from list: b.mp4')
  await expect.poll(stepText('videos')).toContain('Videos (1/30)')
  await press('Remove from list: a.mp4')
  await expect.poll(question).toContain('All cuts and edits on this video will be removed.')
  await press('Remove video')
  await expect.poll(stepText('videos')).toContain('Videos (0/30)')
})
