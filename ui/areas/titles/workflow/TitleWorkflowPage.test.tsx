/*
 * Runs the title workflow as a user sees it, against a fake host that holds drafts, files and
 * finished videos. A test prepares the host, opens the tool, presses buttons by their labels and
 * reads the text of a step. Most of what it reads comes after asynchronous work, so it is polled;
 * a plain expect follows only where an earlier poll or press has settled the page.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { FreeformConfig } from '../../../../common/titles/freeformConfig'
import { answers, hostState } from '../../../gallery/fakeHost'
import { i18n } from '../../../i18n/i18n'
import { workIn } from '../../../project/work'
import { openTool, PROJECT_DIR, question, stepText } from '../../../testing/openTool'
import { press } from '../../../testing/press'
import { fill } from '../../../testing/render'
import { changeLayer } from '../design/layerTimes'
import { TITLE_PRESETS } from '../design/presets'
import { resetTitleHost, titleAnswers, titledVideo, titleHost } from '../gallery/fakeTitleHost'
import { titleWork } from '../work/titleWork'

// The router loads them on demand, which may take longer than the tests wait.
await import('./TitleWorkflowPage')
await import('../../scenes/workflow/SceneWorkflowPage')
await import('../../../project/page/ProjectPage')

// Buttons and steps are found by their English texts.
await i18n.changeLanguage('en')

// Clears what an earlier test may have left in the storage and the host, then registers the
// project folder that the tests open.
beforeEach(() => {
  vi.spyOn(console, 'error').mockReturnValue()
  localStorage.clear()
  Object.assign(answers, titleAnswers)
  resetTitleHost()
  hostState.files.set(PROJECT_DIR, { url: '', size: 0 })
})

/** Opens a project that has these videos, with what they say. */
async function open(titles: Record<string, string>) {
  // The name becomes the id and the file name: { a: 'Tết' } gives the id a, the path /clips/a.mp4
  // and the texts {"title":"Tết"}. An empty title is not turned into JSON and leaves contentEdited
  // false, which makes a video without a text.
  const videos = Object.entries(titles).map(([name, title]) => {
    const path = `/clips/${name}.mp4`
    hostState.files.set(path, { url: '', size: 1 })
    const content = { texts: title && JSON.stringify({ title }) }
    return { id: name, path, content, contentEdited: title !== '' }
  })
  // The draft is how the videos get into the workflow, so it has to be there before the tool
  // opens.
  titleHost.drafts.title = JSON.stringify({ version: 1, videos })
  await openTool('title-workflow')
}

// At first one video is due and two are untouched, so 1/3 is offered and the question names the
// other two.
test('the user is asked about videos without a text, and exports only the others', async () => {
  await open({ a: 'Tết', b: '', c: '' })
  await expect.poll(stepText('export')).toContain('Will export 1/3 videos in 9:16.')
  await press('Export videos')
  await expect.poll(question).toContain('2 videos have no text yet')
  expect(question()).toContain('Export all 3 videos anyway')
  await press('Export 1 video with text')
  await expect.poll(stepText('results')).toContain('Created 1/1 video')
  expect(titleHost.videos.map(({ name }) => name)).toEqual(['a-title-card.mp4'])
  expect(stepText('next')()).toMatch(/Use the new video in:.*Video Editing Workflow/)

  // Goes through the actions of the store instead of the editor. Now a is done, b untouched and c
  // due, which again makes 1/3, while the question counts two videos with a text, one of them
  // exported.
  const actions = workIn(PROJECT_DIR, titleWork)?.actions
  actions?.handleSelectVideo('c')
  actions?.handleContentChange({ texts: '{"title":"Hè"}' })
  await expect.poll(stepText('export')).toContain('Will export 1/3 videos in 9:16.')
  await press('Export videos')
  await expect.poll(question).toContain('2/3 videos have text (1 already exported).')
  await press('Export 1 video with text')
  await expect.poll(stepText('next')).toContain('Use the 2 new videos in:')
})

// With its given times, the torn design is fitted to the 5 seconds of the video, so the slogan is
// seen. Once its start is set to 6, the times hold as they are: the video ends at least a second
// before the slogan begins, less than the 0.1 seconds it takes to be noticed.
test('a text that a video ends before is named, unless its design can make room for it', async () => {
  titleHost.secs = 5
  await open({ a: 'Tết', b: '' })
  const actions = workIn(PROJECT_DIR, titleWork)?.actions
  const torn = TITLE_PRESETS.find(({ id }) => id === 'torn')?.config as FreeformConfig
  actions?.handleTile('torn')
  actions?.handleContentChange({ texts: '{"torn-title":"Tết","torn-slogan1":"Lưu lại"}' })
  await expect.poll(stepText('export')).toContain('Will export 1/2 videos in 9:16.')
  expect(stepText('export')()).not.toContain('Lưu lại')
  actions?.handleSharedConfigChange(changeLayer(torn, 'torn-slogan1', { start: 6 }))
  await expect.poll(stepText('export')).toContain("“Lưu lại” won't be seen in a.mp4")
})

// A full drive ends the whole run: a is made, b fails and c is not made, hence 1/3. A missing
// file, in a test further down, only costs its own video.
test('the user reads which video ended the export, and why', async () => {
  titleHost.problems = { 'b.mp4': 'DISK_FULL' }
  await open({ a: 'Tết', b: 'Tết', c: 'Tết' })
  await press('Export videos')
  const results = expect.poll(stepText('results'))
  await results.toContain('Created 1/3 videos')
  await results.toContain("Stopped: couldn't add the title to b.mp4. The drive is full.")
  await results.toContain('Exported videos (1)')
})

// After the first run d is done and e is the only one left. With nothing due, there is no choice
// to ask about, and the button itself offers to export the rest.
test('what has no text and has failed is made with one press', async () => {
  titleHost.problems = { 'e.mp4': 'FILE_IN_USE' }
  await open({ d: 'Tết', e: '' })
  await press('Export videos')
  await press('Export all 2 videos anyway')
  await expect.poll(stepText('results')).toContain('Close it there, then try again')
  expect(stepText('export')()).toContain('Exports 1 video in 9:16. 1 other')
  titleHost.problems = {}
  await press('Export 1 video anyway')
  await expect.poll(stepText('results')).toContain('Created 1/1 video')
  expect(stepText('export')()).toContain('All 2 videos are exported')
})

test('the user reads which video was left out because its file is missing', async () => {
  await open({ a: 'Tết', b: 'Tết', c: '' })
  await expect.poll(stepText('export')).toContain('Will export 2/3 videos in 9:16.')
  // Deleted only after the plan has counted it, so the loss comes to light during the run. The run
  // goes on and still makes b.
  hostState.files.delete('/clips/a.mp4')
  await press('Export videos')
  await press('Export 2 videos with text')
  const results = expect.poll(stepText('results'))
  await results.toContain('Created 1/2 videos')
  await results.toContain('a.mp4: Not found')
  expect(titleHost.videos.map(({ name }) => name)).toEqual(['b-title-card.mp4'])
})

// Video b has no text and goes at once, while a has one and needs a yes. Clearing the list asks
// too, since c still has its text.
test('no text is lost without a question', async () => {
  await open({ a: 'Tết', b: '', c: 'Hè' })
  await press('Remove from list: b.mp4')
  await expect.poll(stepText('videos')).toContain('Videos (2)')
  await press('Remove from list: a.mp4')
  await expect.poll(question).toContain('The text you wrote for it is removed too.')
  await press('Remove video')
  await expect.poll(stepText('videos')).toContain('Videos (1)')
  await press('More options')
  await press('Clear all')
  await expect.poll(question).toContain('Your edits to these videos will be lost too.')
  await press('Remove all')
  await expect.poll(stepText('videos')).toContain('Videos (0)')
})

test('a step back shows the video whose text it changes', async () => {
  await open({ a: 'Tết', b: 'Hè' })
  // Looks the field up at each call, since React may replace the element when the video changes.
  const field = () => document.querySelector<HTMLTextAreaElement>('#title-text-title')
  await press('Design title')
  await expect.poll(() => field()?.value).toBe('Tết')
  await fill(field() as HTMLTextAreaElement, 'Giá sốc')
  await press('b.mp4')
  expect(field()?.value).toBe('Hè')
  await press('Undo')
  expect(field()?.value).toBe('Tết')
  expect(document.activeElement).not.toBe(field()) // else the keys for a step would stay there
  // Typed after the step back, this has to land in a. That b still says Hè shows that the
  // selection went back along with the text.
  await fill(field() as HTMLTextAreaElement, 'Mới')
  await press('b.mp4')
  expect(field()?.value).toBe('Hè')
})

// The clip lies in the folder of edited videos and is known to the host, so the scene workflow can
// offer it to the next one without an export in this test.
test('clips that were cut go on to get titles', async () => {
  const clip = titledVideo(`${PROJECT_DIR}/edited-videos/a/a-scene-001.mp4`)
  hostState.files.set(clip.path, { url: '', size: 1 })
  titleHost.videos = [clip]
  await openTool('scene-workflow')
  await expect.poll(stepText('next')).toContain('Add a title to each video')
  await press('Use: Title video workflow')
  await expect.poll(stepText('videos')).toMatch(/Videos \(1\).*a-scene-001.mp4/)
})

test('titled videos go on in the order of their list', async () => {
  // The index serves as age: b gets 2000 and a gets 1999, so b is the newer one. The list below
  // has a first, and a has to come first in the next workflow too, which an order by time would
  // not give.
  titleHost.videos = ['b', 'a'].map((name, age) => ({
    ...titledVideo(`${PROJECT_DIR}/title-card/${name}.mp4`),
    modified_at: 2000 - age,
  }))
  for (const { path } of titleHost.videos) hostState.files.set(path, { url: '', size: 1 })
  await open({ a: 'Tết', b: 'Tết' })
  await press('Use: Video Editing Workflow')
  await expect.poll(stepText('videos')).toMatch(/Videos \(2.*a\.mp4.*b\.mp4/)
})

test('started over, the workflow hides the videos that it made, and begins with the first design', async () => {
  // Put into the host by hand, so it is shown without a run in this session. Starting over has to
  // hide such a video as well.
  titleHost.videos = [titledVideo(`${PROJECT_DIR}/title-card/a-title-card.mp4`)]
  await open({ a: 'Tết' })
  await expect.poll(stepText('results')).toContain('Exported videos (1)')
  await press('New')
  await press('Start over')
  await expect.poll(stepText('results')).toContain('Exported videos show up here.')
  expect(stepText('videos')()).toContain('Videos (0)')
})
