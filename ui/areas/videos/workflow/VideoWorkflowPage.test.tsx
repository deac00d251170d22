/*
 * Drives the video workflow inside the whole sample app, with a fake host behind it. Each test
 * fills the pools through open, clicks by button name and polls the text of canvas nodes until the
 * expected state shows. What the host does is steered through shared objects: answers holds its
 * replies, hostState its files, and videoWork the pools, the batches and the point where a batch
 * pauses. Since these outlive a single test, a change has to be made before the step that reads
 * it, and what beforeEach does not reset is put back by the test itself.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import type { PoolKey } from '../../../../common/videos'
import { areaRoutes } from '../../../app/routes'
import { answers, hostState, sendHostEvent, serviceState } from '../../../gallery/fakeHost'
import { SampleApp } from '../../../gallery/SampleApp'
import { projects } from '../../../gallery/sampleData'
import { i18n } from '../../../i18n/i18n'
import { PROJECT_DIR } from '../../../testing/openTool'
import { press } from '../../../testing/press'
import { render } from '../../../testing/render'
import { videoAnswers, videoWork } from '../gallery/fakeVideoHost'
import { EMPTY_POOLS, newPoolItems } from '../work/pools'

// The router loads them on demand, which may take longer than the tests wait.
await import('./VideoWorkflowPage')
await import('../../../project/page/ProjectPage')

// Button names and expected texts below are English, so the language has to be set before a test
// renders.
await i18n.changeLanguage('en')

// Assigning restores the replies that a test has replaced wherever videoAnswers has the same key;
// other keys stay in the shared object.
beforeEach(() => {
  Object.assign(answers, videoAnswers)
  hostState.files.clear()
})

// Here the tests themselves pick the files.
api.shell.openUrlInChrome = async () => {}

/** Opens a project with so many clips in its pools. */
async function open(counts: Partial<Record<PoolKey, number>>) {
  const pools = Object.entries(counts).map(([key, count]) => {
    // A count of 3 for vOpen gives /clips/vOpen0.mp4 to /clips/vOpen2.mp4, so a test can tell from
    // a name which pool a clip came from.
    const paths = Array.from({ length: count }, (_, index) => `/clips/${key}${index}.mp4`)
    return [key, newPoolItems(paths)]
  })
  // Pools without a count stay empty. They are set before the render, so that the page starts with
  // them.
  videoWork.pools = { ...EMPTY_POOLS, ...Object.fromEntries(pools) }
  await render(
    <SampleApp
      path="/projects/p1/video-workflow"
      screens={areaRoutes}
      user={null}
      projects={projects}
    />,
  )
}

/**
 * Looks the node up anew at each call, because leaving the page removes it; null then tells a test
 * that the user has left.
 */
const step = (id: string) => document.querySelector(`.react-flow__node[data-id=${id}]`)

test('the keyboard follows a batch to its results, which stay when the user cancels', async () => {
  // Three pools of three clips make nine to prepare, so a pause at 4 shows as "4/9 clips". Raising
  // the value to 9 lets the clips finish and pauses again before the tenth video.
  videoWork.silentAfter = 4
  await open({ vOpen: 3, vBody: 3, vEnd: 3 })
  await press('Generate 10 Videos')
  // This one element is kept for the whole test: the last check fails if cancelling moves the
  // focus or replaces the group.
  const results = step('results')?.querySelector('[role=group]')
  expect(document.activeElement).toBe(results)
  await expect.poll(() => results?.textContent).toContain('4/9 clips')
  videoWork.silentAfter = 9
  await expect.poll(() => results?.textContent).toContain('9 / 10')
  await press('Cancel Generation')
  // Lifted only after the cancellation, so that the tenth video can't be done before it and the
  // count stays at 9.
  videoWork.silentAfter = 10
  await expect.poll(() => results?.textContent).toContain('Cancelled - 9 videos generated')
  const first = () => results?.querySelector('li button')?.getAttribute('aria-label')
  await expect.poll(first).toContain('video_1.mp4')
  expect(document.activeElement).toBe(results)
})

test('the keyboard comes to the clips before what is made of them', async () => {
  await open({})
  // The nodes' order in the document decides the order of tabbing, so the full list is compared.
  const steps = document.querySelectorAll('.react-flow__node')
  const clips = ['vOpen', 'aOpen', 'vBody', 'aBody', 'vEnd', 'aEnd']
  const ids = Array.from(steps, (element) => element.getAttribute('data-id'))
  expect(ids).toEqual(['media', ...clips, 'combine', 'output', 'results', 'next'])
})

test('a batch goes on while the user is elsewhere, and another project asks before it ends it', async () => {
  videoWork.silentAfter = 4
  await open({ vOpen: 3, vBody: 3, vEnd: 3 })
  await press('Generate 10 Videos')
  // A function, since the node goes away with the page and another one takes its place on return.
  const results = () => step('results')?.textContent
  await press('All projects')
  await expect.poll(results).toBeUndefined()
  videoWork.silentAfter = 9 // the clips are ready, and nine of the videos
  // Both opening another project and deleting this one have to ask first. The answers Stay and
  // Cancel must leave the batch running, which "9 / 10" confirms after the return.
  await press('Son dưỡng')
  await press('Stay')
  await press('Actions: Váy hoa mùa hè')
  await press('Delete')
  const question = () => document.querySelector('[role=alertdialog]')?.textContent
  await expect.poll(question).toContain('Video generation in progress will be cancelled')
  await press('Cancel')
  await press('Váy hoa mùa hè')
  await expect.poll(results).toContain('9 / 10')

  await press('All projects')
  await press('Son dưỡng')
  await press('Open project')
  await expect.poll(results).toContain('Generated videos will show up here.')
  // The next test lets its batch run through without setting this shared value, so it must not be
  // left at 9.
  videoWork.silentAfter = 10
})

test('after a batch, the user learns that the next one would repeat videos', async () => {
  await open({ vOpen: 3, vBody: 3, vEnd: 3 })
  // 3 x 3 x 3 clips allow 27 videos. Waiting for this first estimate keeps the reply below for the
  // one after the batch.
  await expect.poll(() => step('output')?.textContent).toContain('27')
  const stop_reason = { kind: 'usage_cap' } as const
  // With 4 new videos left and 10 wanted, 10 - 4 = 6 would repeat.
  answers.estimate_max_videos = () => ({ max_audio: 0, max_video: 27, new_video: 4, stop_reason })
  await press('Generate 10 Videos')
  await expect.poll(() => step('output')?.textContent).toContain('6 of these will repeat videos')
})

test('a cancelled batch without a video says that those below it are from before', async () => {
  const path = `${PROJECT_DIR}/videos/video_1.mp4`
  hostState.files.set(path, { url: '', size: 7 })
  videoWork.batches = [{ firstNumber: 1, startedAt: 0 }]
  // The batches live on the shared videoWork, which beforeEach leaves alone; later tests would
  // otherwise start with this one.
  onTestFinished(() => void Object.assign(videoWork, { batches: [] }))
  // The batch stays pending until it is cancelled, and then ends without a video.
  answers.generate_batch = () =>
    new Promise((_, reject) => {
      answers.cancel_batch = () => reject(new Error('cancelled'))
    })
  await open({ vOpen: 3, vBody: 3, vEnd: 3 })
  const results = () => step('results')?.textContent
  await expect.poll(results).toContain('Output - 1 video')
  await press('Generate 10 Videos')
  // The cancelling reply exists only once generate_batch has been called, so the test waits for
  // the stitching step before it cancels.
  await expect.poll(results).toContain('Stitch videos')
  await press('Cancel Generation')
  await expect.poll(results).toMatch(/Cancelled - 0 videos.*1 video from before/)
})

test('a batch that fails while the user is elsewhere still tells them when they come back', async () => {
  // Keeps the rejections back, so that the batch fails at a moment the test chooses: after the
  // page is gone.
  const refusals: (() => void)[] = []
  answers.generate_batch = () =>
    new Promise((_, reject) => refusals.push(() => reject(new Error('refused'))))
  const log = vi.spyOn(console, 'error').mockReturnValue()
  await open({ vOpen: 3, vBody: 3, vEnd: 3 })
  await press('Generate 10 Videos')
  const results = () => step('results')?.textContent
  await expect.poll(results).toContain('0 / 10')
  await press('All projects')
  await expect.poll(results).toBeUndefined()
  await expect.poll(() => refusals).toHaveLength(1)
  refusals[0]?.()
  // With no page to look at, the logged error is the sign that the failure has been dealt with;
  // only then does the user return.
  await expect.poll(() => log.mock.calls.length).toBeGreaterThan(0)
  await press('Váy hoa mùa hè')
  await expect.poll(results).toContain('Batch generation failed')
  log.mockRestore()
})

test('files picked in Google Drive join their pool in that order, and say so until they are there', async () => {
  const downloads: (() => void)[] = []
  // In Drive a name needs no ending.
  answers['drive:download_file'] = ({ fileId }) =>
    new Promise((resolve) => downloads.push(() => resolve(`/import/${fileId}`)))
  await open({ vBody: 1 })
  await press('More options: Import opening video')
  await press('Add from Google Drive')
  const body = () => step('vOpen')?.textContent
  await expect.poll(body).toContain('Waiting for you to approve in the browser…')

  // Reversed, so that the order of picking differs from the order in Drive and the last check can
  // tell them apart.
  const pickedFileIds = serviceState.driveFiles.map(({ id }) => id).reverse()
  sendHostEvent('drive:callback', { status: 'connected', pickedFileIds })
  // Each download is released only after its own text has appeared, which also shows that they run
  // one after another.
  for (const [index, id] of pickedFileIds.entries()) {
    await expect.poll(body).toContain(`Downloading ${id}.mp4 (${index + 1}/3)`)
    downloads[index]?.()
  }
  await expect.poll(body).toMatch(/Mặc thử 3.*Mặc thử 2.*Mặc thử 1/)
  expect(body()).not.toContain('Downloading')
})

test.each(['stays away', 'comes back'])(
  'files from Google Drive are there although the user left the project and %s',
  async (then) => {
    // The promise runs its callback at once, so arrive is the real resolver before anything can
    // call it.
    let arrive = () => {}
    const arrival = new Promise<void>((resolve) => {
      arrive = resolve
    })
    answers['drive:download_file'] = ({ fileName }) => arrival.then(() => `/import/${fileName}`)
    await open({ vOpen: 1 })
    await press('More options: Import opening video')
    await press('Add from Google Drive')
    const id = serviceState.driveFiles[0]?.id ?? ''
    sendHostEvent('drive:callback', { status: 'connected', pickedFileIds: [id] })
    await expect.poll(() => step('vOpen')?.textContent).toContain('Downloading')
    await press('All projects')
    await expect.poll(() => step('vOpen')).toBeNull()

    if (then === 'comes back') {
      await press(projects[0]?.name ?? '')
      await expect.poll(() => step('vOpen')?.textContent).toContain('vOpen0.mp4')
    }
    arrive()
    // Read from the work and not from the page, because in the first case no page is open when the
    // file arrives.
    const names = () => videoWork.pools?.vOpen.map(({ fileName }) => fileName)
    await expect.poll(names).toEqual(['vOpen0.mp4', `${id}.mp4`])
  },
)

const FILLED = { vOpen: 1, vBody: 1, vEnd: 1 }

test.each<[string, typeof answers]>([
  [
    'No video can be made',
    {
      estimate_max_videos: () => ({
        max_audio: 0,
        max_video: 0,
        new_video: 0,
        stop_reason: { kind: 'usage_cap' },
      }),
    },
  ],
  ['Could not run the check', { estimate_max_videos: () => Promise.reject(new Error('refused')) }],
])('where none can be made, the user reads why: "%s"', async (reason, host) => {
  // Has to come before open, so that the first estimate already gets this reply.
  Object.assign(answers, host)
  await open(FILLED)
  await expect.poll(() => step('output')?.textContent).toContain(reason)
  expect(step('output')?.querySelector('button:disabled')?.textContent).toBe('Create video')
})

test.each<[string, Parameters<typeof open>[0], PoolKey, string]>([
  ['Add video to all 3 parts', { vOpen: 1, vEnd: 1 }, 'vBody', 'At least 1 video is required'],
  ['Add audio to Body, Outro', { ...FILLED, aOpen: 1 }, 'aBody', 'all 3 sections need it'],
])(
  'whoever wants videos too early is led to what is missing: "%s"',
  async (says, clips, pool, why) => {
    await open(clips)
    await expect.poll(() => step('output')?.textContent).toContain(says)
    // The warning must not be there before the user asks for videos; pressing the button brings it
    // up and moves the focus to the pool that lacks files.
    expect(step(pool)?.querySelector('.lucide-triangle-alert')).toBeNull()
    await press('Create video')
    expect(document.activeElement).toBe(step(pool)?.querySelector('[role=group]'))
    expect(step(pool)?.querySelector('p:has(.lucide-triangle-alert)')?.textContent).toContain(why)
  },
)
