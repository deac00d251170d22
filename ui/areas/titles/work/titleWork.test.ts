/*
 * Tests the work with titles as a whole against a fake host: editing, undo, captions, export and
 * restart. Each `open` starts the same project, whose drafts the fake host keeps, so a second one
 * within a test stands for a restart. Changes go through `actions`, results are read from `state`,
 * and `rendered` collects what the host was asked to make. Saves run in the background, so
 * `isAllSaved` is awaited before a test looks into a stored draft.
 */
import { toast } from 'sonner'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import type { OverlayRenderInput, TemplateId } from '../../../../common/titles'
import { type FreeformConfig, textOfLayer } from '../../../../common/titles/freeformConfig'
import { answers, hostState } from '../../../gallery/fakeHost'
import { failure } from '../../../gallery/fakeTasks'
import { i18n } from '../../../i18n/i18n'
import { isAllSaved } from '../../../project/backgroundSaves'
import type { TextClip } from '../clips/textClip'
import { DEFAULT_CAPTION_LOOK } from '../clips/textLook'
import { bakeFreeformTexts, setLayerText } from '../design/layerTexts'
import { createImageLayer } from '../design/newLayers'
import { DEFAULT_FREEFORM_CONFIG, TITLE_PRESETS } from '../design/presets'
import { resetTitleHost, titleAnswers, titleHost } from '../gallery/fakeTitleHost'
import { isVideoDesigned } from './titleBatch'
import { mergeDesign } from './titleTemplates'
import { addTitleVideos, titleWork } from './titleWork'

/**
 * Two of them have the same file name in different folders, so their exports would collide: one
 * becomes `clip-title-card.mp4`, the other `clip-title-card (2).mp4`.
 */
const CLIPS = ['/a/clip.mp4', '/b/clip.mp4', '/c/other.mov']
const NEWS = TITLE_PRESETS.find(({ id }) => id === 'news')?.config

/** A design as it comes from the service. */
const saved = (templateId: TemplateId, config: unknown, captionLook = DEFAULT_CAPTION_LOOK) => ({
  name: 'Shop',
  templateId,
  config: mergeDesign(templateId, config),
  captionLook,
})

/** What the host was asked to make. */
const rendered: (OverlayRenderInput & { config: FreeformConfig })[] = []

beforeEach(() => {
  vi.spyOn(console, 'error').mockReturnValue()
  // The clock moves on by 1000 ms with each reading, so that changes made right after one another
  // aren't joined into one step. A test that wants them joined makes the clock stand still.
  let now = 0
  vi.spyOn(performance, 'now').mockImplementation(() => (now += 1000)) // each change is a step
  resetTitleHost()
  // Emptied in place, because the answer below keeps pushing to this same array.
  rendered.length = 0
  const render = titleAnswers.render_thumbnail_overlay
  Object.assign(answers, titleAnswers, {
    render_thumbnail_overlay(request: { taskId: string; input: OverlayRenderInput }) {
      const { input } = request
      // The configuration travels as JSON in base64. Read as UTF-8, the Vietnamese texts come out
      // whole.
      const json = Buffer.from(input.config_b64, 'base64').toString()
      rendered.push({ ...input, config: JSON.parse(json) })
      return render?.(request)
    },
  })
  // A video whose path is not in here counts as gone, so a test with other paths has to add them
  // itself.
  hostState.files.clear()
  for (const path of CLIPS) hostState.files.set(path, { url: '', size: 1 })
})

/** Opens the project as it was left, and adds these videos. */
async function open(...paths: string[]) {
  const work = await titleWork.start({ id: 'p1', dir: '/shop' })
  // Registered before the test goes on, so the work is stopped even if an expectation fails, and
  // its saves are done before the next test resets the host. Tests that stop the work themselves
  // make this the second call, which has to do no harm.
  onTestFinished(async () => {
    work.stop()
    await isAllSaved()
  })
  const { state, actions } = work
  if (paths.length > 0) actions.handleAddVideos(paths)
  const select = (index: number) => actions.handleSelectVideo(state.get().videos[index]?.id ?? '')
  return {
    ...work,
    select,
    /** Writes the text of a layer for one video. */
    write(index: number, layer: string, text: string) {
      // The video stays selected afterwards. Calls that follow, such as `handleClipsChange` or
      // `handleApplyToAll`, go by this selection.
      select(index)
      // The texts of all layers share one field, so the new one is put into those that are there.
      // Writing `sub` after `title` keeps both.
      const { texts } = state.get().selectedConfig as FreeformConfig
      actions.handleContentChange({ texts: setLayerText(texts, layer, text) })
    },
    /** What the layer says in each video. */
    says(id: string) {
      // Selects one video after the other and leaves the last one selected, so a test that goes on
      // with another has to select it again. A layer that the design doesn't have gives undefined.
      return state.get().videos.map((_, index) => {
        select(index)
        const config = state.get().selectedConfig as FreeformConfig
        const layer = config.layers.find((one) => one.id === id)
        return layer && textOfLayer(config, layer)
      })
    },
    designed: () => state.get().videos.map((video) => isVideoDesigned(state.get(), video)),
    // `rendering` is also false before an export, so this is of use only after `handleRender`.
    atRest: () => expect.poll(() => state.get().rendering).toBe(false),
  }
}

/**
 * The sample in the headline of the news design. A video shows it in the editor until it has a
 * text of its own, and it doesn't count as written.
 */
const SAMPLE = 'Cả phố xếp hàng vì món mới này'

test('the list is drawn anew for many videos at once, not for each that is measured', async () => {
  const many = Array.from({ length: 300 }, (_, index) => `/many/${index}.mp4`)
  for (const path of many) hostState.files.set(path, { url: '', size: 1 })
  const { state } = await open(...many)
  // Follows the state only after the videos were added, so that just the changes from measuring
  // count. One for each video would be 300; fewer than 30 means that more than ten are taken
  // together on average.
  const changed = vi.fn()
  const following = state.subscribe(changed)
  await expect.poll(() => state.get().videos.every(({ durationSec }) => durationSec)).toBe(true)
  following.unsubscribe()
  expect(changed.mock.calls.length).toBeLessThan(30)
})

test('texts stay with another design, and one step back undoes it', async () => {
  const { actions, write, says, designed } = await open(...CLIPS)
  write(0, 'title', 'Giảm 50%')
  expect(designed()).toEqual([true, false, false])
  actions.handleTile('news')
  // The text has moved from the layer `title` to `news-headline`. The other two videos show the
  // sample, and still don't count as designed.
  expect(says('news-headline')).toEqual(['Giảm 50%', SAMPLE, SAMPLE])
  expect(designed()).toEqual([true, false, false])

  // `says` has selected three videos since the tile was chosen. Selecting must not be a step, or
  // this would not reach the change of design.
  actions.handleUndo()
  expect(says('title')).toEqual(['Giảm 50%', 'Tiêu đề của bạn', 'Tiêu đề của bạn'])
  actions.handleRedo()
  expect(says('news-headline')).toEqual(['Giảm 50%', SAMPLE, SAMPLE])
})

test('a text for all videos is also that of later ones, and stays with another design', async () => {
  const { actions, write, says, designed } = await open('/a/clip.mp4', '/b/clip.mp4')
  write(1, 'title', 'Tết')
  actions.handleApplyToAll()
  actions.handleAddVideos(['/c/other.mov'])
  expect(says('title')).toEqual(['Tết', 'Tết', 'Tết'])
  actions.handleTile('news')
  expect(says('news-headline')).toEqual(['Tết', 'Tết', 'Tết'])
  expect(designed()).toEqual([true, true, true])

  // The text for all was moved to the news design before the list was cleared. It must not wait in
  // the free design either, for videos that are added later.
  actions.handleClearVideos()
  actions.handleTile('freeform')
  actions.handleAddVideos(CLIPS)
  expect(designed()).toEqual([false, false, false])
})

test('when the list is cleared, a text for all videos goes with them, and the look stays', async () => {
  const { state, actions, write, says, designed } = await open(...CLIPS)
  actions.handleTile('news')
  write(0, 'news-headline', 'Tết')
  actions.handleApplyToAll()
  actions.handleClearVideos()
  actions.handleAddVideos(CLIPS)
  expect(says('news-headline')).toEqual([SAMPLE, SAMPLE, SAMPLE])
  expect(designed()).toEqual([false, false, false])
  // The text for all videos was never part of the design itself, which still equals the preset.
  expect(state.get().sharedConfig).toEqual(NEWS)
})

test('a text for all videos is gone with the last of them, and no step back gives it to others', async () => {
  const { state, actions, write, designed } = await open('/a/clip.mp4', '/b/clip.mp4')
  write(0, 'title', 'Tết')
  actions.handleApplyToAll()
  actions.handleSharedConfigChange({ ...state.get().sharedConfig, startSec: 1 })
  // Here the videos go one by one rather than with `handleClearVideos`. The text for all has to
  // vanish with the last of them just the same.
  for (const { id } of state.get().videos) actions.handleRemoveVideo(id)
  actions.handleAddVideos(CLIPS)
  expect(designed()).toEqual([false, false, false])

  expect(state.get().sharedConfig.startSec).toBe(1)
  // Takes back the start of 1 second, although videos were removed and added since. At that
  // earlier step the text was still there for all videos, and it must not return with the start of
  // 0.
  actions.handleUndo()
  expect(state.get().sharedConfig.startSec).toBe(0)
  expect(designed()).toEqual([false, false, false])
})

/** What is typed for each video, in the present template. */
const typed = ({ state }: Awaited<ReturnType<typeof open>>) =>
  state.get().videos.map(({ content }) => content)

test('texts move between all templates, and what finds no place in one is back with the next', async () => {
  const work = await open('/a/clip.mp4', '/b/clip.mp4')
  const { state, actions, select, write, says } = work
  write(0, 'title', 'Tết')
  write(0, 'sub', 'Chỉ hôm nay')
  actions.handleTemplate('tiktok-gradient')
  // This template has room for one text only. The title takes it, and `sub` waits until a template
  // has a second place.
  expect(typed(work)).toEqual([{ text: 'Tết' }, { text: '' }])
  select(0)
  actions.handleContentChange({ text: 'Tết 2027' })

  actions.handleTemplate('custom') // which has no texts
  actions.handleTemplate('tiktok-intro')
  // The title is the one that was edited in between, and the subtitle is what was written as `sub`
  // three templates ago. Neither was lost in `custom`, which can show no text.
  expect(typed(work)[0]).toEqual({ title: 'Tết 2027', subtitle: 'Chỉ hôm nay' })
  actions.handleTile('news')
  expect(says('news-headline')).toEqual(['Tết 2027', SAMPLE])
  // Only templates that the user has written in are listed. `custom` was merely passed through,
  // and `news` is a tile of the free design.
  expect(state.get().fixedTemplates).toEqual(['tiktok-gradient', 'tiktok-intro'])
  actions.handleUndo()
  expect(typed(work)[0]).toEqual({ title: 'Tết 2027', subtitle: 'Chỉ hôm nay' })
  actions.handleTemplate('freeform')
  expect([says('title')[0], says('sub')[0]]).toEqual(['Tết 2027', 'Chỉ hôm nay'])
})

test('a text for all videos moves to another template too, for later ones as well', async () => {
  const work = await open('/a/clip.mp4', '/b/clip.mp4')
  const { actions, says, designed } = work
  // `tag` is a label, so `mergeDesign` doesn't empty it, and `SALE` belongs to the design. The
  // headline would be empty until a video has one.
  actions.handleTile('1', saved('tiktok-news', { tag: 'SALE' }))
  actions.handleContentChange({ tag: 'SALE', headline: 'Hàng về' })
  actions.handleApplyToAll()
  actions.handleTile('freeform')
  actions.handleAddVideos(['/c/other.mov'])
  expect(says('title')).toEqual(['Hàng về', 'Hàng về', 'Hàng về'])
  expect(says('sub')).toEqual(Array(3).fill('Dòng phụ ngắn gọn')) // the label belongs to its design
  actions.handleTemplate('tiktok-news')
  // Back in the news template, the third video has both texts as well, though it was added while
  // the free design was chosen.
  expect(typed(work)).toEqual(Array(3).fill({ tag: 'SALE', headline: 'Hàng về' }))
  expect(designed()).toEqual([true, true, true])
})

test('what waits for a place goes along to all videos', async () => {
  const { actions, select, write, says } = await open('/a/clip.mp4', '/b/clip.mp4')
  write(0, 'title', 'Tết')
  write(0, 'sub', 'Chỉ hôm nay')
  actions.handleTemplate('tiktok-gradient')
  select(0)
  // Only the title is visible in this template. The line that waits for a place has to be copied
  // too, or the second video would show a sample for `sub` later on.
  actions.handleApplyToAll()
  actions.handleTemplate('freeform')
  expect([says('title'), says('sub')]).toEqual([
    ['Tết', 'Tết'],
    ['Chỉ hôm nay', 'Chỉ hôm nay'],
  ])
})

test('the texts that an earlier version kept for each template are all there', async () => {
  // Two texts compete for the main place: `Hàng về` was kept for the news template and `Tết` is in
  // the free design. Moving the texts must not let one overwrite the other.
  const stash = { 'tiktok-news': { content: { tag: '', headline: 'Hàng về' }, edited: true } }
  const content = { texts: '{"title":"Tết"}' }
  const video = { id: 'a', path: '/a/clip.mp4', content, contentEdited: true, stash }
  // Has to be in place before `open`, which reads the draft as it starts.
  titleHost.drafts.title = JSON.stringify({ version: 1, videos: [video] })
  const work = await open()
  const { state, actions, says } = work
  expect(state.get().fixedTemplates).toEqual(['tiktok-news'])
  actions.handleTemplate('tiktok-news')
  expect(typed(work)).toEqual([{ tag: '', headline: 'Hàng về' }])
  actions.handleTile('news')
  expect(says('news-headline')).toEqual(['Tết'])

  // By now both come from the same place.
  for (const id of ['custom', 'tiktok-news', 'custom', 'tiktok-intro'] as const) {
    actions.handleTemplate(id)
  }
  // Both have survived the way through `custom`, which has no texts: the headline of the news
  // template is the title, and the other text finds room as the subtitle.
  expect(typed(work)).toEqual([{ title: 'Hàng về', subtitle: 'Tết' }])
})

test('samples of a template never get into a video, and what the user has written does', async () => {
  const { actions, select, designed, atRest } = await open('/a/clip.mp4', '/b/clip.mp4')
  actions.handleTemplate('tiktok-comment')
  // The template shows samples from the start, but they don't make a video count as designed.
  expect(designed()).toEqual([false, false])
  select(1)
  actions.handleContentChange({ comment: 'Còn size M không?', likeCount: '1.2K' })
  expect(designed()).toEqual([false, true])
  actions.handleRender()
  await atRest()
  // The first video has no text, so it is exported with an empty free design instead of the
  // template. In the second, `username` is empty rather than a sample, because nobody wrote one.
  expect(rendered).toMatchObject([
    { template_id: 'freeform', config: { layers: [] } },
    {
      template_id: 'tiktok-comment',
      config: { username: '', comment: 'Còn size M không?', likeCount: '1.2K' },
    },
  ])
})

test('titles of every template are kept with the project', async () => {
  const { actions } = await open('/a/clip.mp4')
  actions.handleTile('1', saved('custom', { image: 'data:image/png;base64,AAAA', widthRatio: 0.7 }))
  actions.handleTile('2', saved('tiktok-news', { position: 'bottom' }))
  actions.handleContentChange({ tag: '', headline: 'Hàng về' })
  await isAllSaved()
  const { state, actions: later } = await open()
  expect(state.get().selectedConfig).toMatchObject({
    position: 'bottom',
    tag: '',
    headline: 'Hàng về',
  })
  // The custom design was left for the news one before the restart. It is still there with its
  // width of 0.7, since the design of each template is kept, not only the present one.
  later.handleTemplate('custom')
  expect(state.get()).toMatchObject({ templateReady: true, sharedConfig: { widthRatio: 0.7 } })
})

test('an export goes by what was there when it began, and loses nothing written meanwhile', async () => {
  // The host answers two requests and is silent on the third, which keeps the export running until
  // it is cancelled.
  titleHost.silentAfter = 2
  const { state, actions, write, says, atRest } = await open(...CLIPS)
  write(0, 'title', 'Giảm 50%')
  write(2, 'title', 'Tết')
  actions.handleRender()
  write(1, 'title', 'Sau')
  // This is the very path that the export of `other.mov` would write to. By the time its turn
  // comes, the file is a source in the list, so the export has to take another name.
  actions.handleAddVideos(['/shop/title-card/other-title-card.mp4'])
  await expect.poll(() => state.get().run?.done).toBe(2)
  actions.handleCancel()
  await atRest()
  // The total is still 3, for the fourth video was added after the export had begun.
  expect(state.get().summary).toMatchObject({ done: 2, total: 3, failures: [] })
  expect(rendered.map(({ output_path }) => output_path)).toEqual([
    '/shop/title-card/clip-title-card.mp4',
    '/shop/title-card/clip-title-card (2).mp4',
    '/shop/title-card/other-title-card (2).mp4', // for the first one is a source by now
  ])
  const texts = ({ layers }: FreeformConfig) => layers.map(({ text }) => text)
  expect(rendered.map(({ config }) => texts(config))).toEqual([
    ['Giảm 50%', ''], // no samples
    ['', ''],
    ['Tết', ''],
  ])
  // `Sau` was written during the export. It was not rendered, as the empty second entry above
  // shows, but it is still in the list.
  expect(says('title').slice(0, 3)).toEqual(['Giảm 50%', 'Sau', 'Tết'])
})

const line = (text: string, startSec: number, endSec: number): TextClip => ({
  id: text,
  lane: 'caption',
  text,
  startSec,
  endSec,
  look: DEFAULT_CAPTION_LOOK,
})
const YELLOW = { ...DEFAULT_CAPTION_LOOK, color: '#ffe14d' }

test('what is said becomes captions, in place of none that the user has typed', async () => {
  // Each video lasts 3 seconds. The first segment, from 1.2 to 3.4, is cut to end at 3, and the
  // second starts at 3.1 and is dropped.
  titleHost.secs = 3
  titleHost.segments = [
    { text: 'xin chào', startSec: 1.2, endSec: 3.4 },
    { text: 'tạm biệt', startSec: 3.1, endSec: 3.4 }, // after the end of the video
  ]
  const { state, actions, select } = await open(...CLIPS)
  // The lengths have to be known before the captions arrive, for segments can't be cut to a length
  // that is still null.
  await expect
    .poll(() => state.get().videos.map(({ durationSec }) => durationSec))
    .toEqual([3, 3, 3])
  select(1)
  actions.handleClipsChange([line('Tự gõ', 0, 1)])
  // The second video has a caption that the user typed, so only two are listened to. One of them
  // fails, which gives 1 done and 1 failed of 2.
  answers['voice:transcribe_segments'] = ({ filePath }) => {
    if (filePath === '/c/other.mov') throw failure('OnnxError')
    return { segments: titleHost.segments }
  }
  actions.handleAutoCaption()
  expect(state.get().canRender).toBe(false)
  await expect
    .poll(() => state.get().captionSummary)
    .toEqual({ done: 1, empty: 0, unclear: 0, failed: 1, total: 2 })

  const texts = () => state.get().videos.map((video) => video.texts)
  const heard = { ...line('Xin chào', 1.2, 3), id: expect.any(String) }
  expect(texts()).toEqual([[heard], [line('Tự gõ', 0, 1)], []])
  // Only the captions that were heard go away. The typed one was an earlier step and stays.
  actions.handleUndo()
  expect(texts()).toEqual([[], [line('Tự gõ', 0, 1)], []])
})

test('only videos that are still there count as those that have captions', async () => {
  titleHost.segments = [{ text: 'xin chào', startSec: 0, endSec: 1 }]
  const { state, actions } = await open(...CLIPS)
  answers['voice:transcribe_segments'] = () => {
    // Removes the other two videos while the first is being listened to. They then count neither
    // as done nor as failed, and the total falls from 3 to 1.
    for (const { id } of state.get().videos.slice(1)) actions.handleRemoveVideo(id)
    return { segments: titleHost.segments }
  }
  actions.handleAutoCaption()
  await expect
    .poll(() => state.get().captionSummary)
    .toEqual({ done: 1, empty: 0, unclear: 0, failed: 0, total: 1 })
})

test('captions that arrive are a step of their own, and silence is none', async () => {
  const { state, actions, write } = await open('/a/clip.mp4', '/b/clip.mp4')
  // Changes that follow each other could now be joined into one step. The captions must remain a
  // step of their own even so.
  vi.mocked(performance.now).mockReturnValue(0) // all within one moment
  const caption = async () => {
    actions.handleAutoCaption()
    await expect.poll(() => state.get().captionProgress).toBeNull()
  }
  write(0, 'title', 'Giảm')
  actions.handleClipsChange([line('', 0, 1)]) // says nothing, so it keeps nobody from writing
  titleHost.segments = [{ text: 'xin chào', startSec: 0, endSec: 1 }]
  await caption()
  write(0, 'title', 'Giảm 50%')
  const texts = () => state.get().videos.flatMap((video) => video.texts.map(({ text }) => text))
  expect(texts()).toEqual(['Xin chào', 'Xin chào'])
  // Takes back `Giảm 50%` alone. Had it been joined with the captions before it, they would be
  // gone as well.
  actions.handleUndo()
  expect(texts()).toEqual(['Xin chào', 'Xin chào'])
  actions.handleClearCaptions('all')
  expect(state.get().captionSummary).toBeNull()

  answers['voice:transcribe_segments'] = ({ filePath }) => {
    // A video without sound counts as empty, like one in which no segment was found. That makes 2
    // empty and none failed.
    if (filePath === '/b/clip.mp4') throw failure('FfmpegError', 'NO_SOUND')
    return { segments: [] }
  }
  await caption()
  expect(state.get().captionSummary).toMatchObject({ done: 0, empty: 2, failed: 0 })
  // Reaches back to the clearing of the captions, because the run that found nothing has left no
  // step in between.
  actions.handleUndo()
  expect(texts()).toEqual(['Xin chào', 'Xin chào'])
})

test('a saved design has nothing of an old video said in new ones', async () => {
  // This design still has the texts of an old video. `bakeFreeformTexts` puts them into the
  // layers, where they may serve as samples but must not be exported.
  const price = { ...DEFAULT_FREEFORM_CONFIG, texts: '{"title":"Son 199k","sub":"Chỉ hôm nay"}' }
  const { actions, write, designed, atRest } = await open(...CLIPS)
  actions.handleTile('1', saved('freeform', bakeFreeformTexts(price)))
  write(0, 'title', 'Áo mới')
  write(1, 'title', 'Váy mới')
  expect(designed()).toEqual([true, true, false])
  actions.handleRender()
  await atRest()
  // Empty texts are left out by the empty array, so a video with no text of its own gives an empty
  // list. The third one must give that, and not `Son 199k`.
  const said = rendered.map(({ config }) => config.layers.flatMap(({ text }) => text || []))
  expect(said).toEqual([['Áo mới'], ['Váy mới'], []])
})

// Each row has the look of the saved design and what is expected of a caption with its own colour
// at a height of 100. The usual look changes nothing, another one brings its colour, and in no row
// does its place move the caption.
test.each([
  ['that nobody chose', DEFAULT_CAPTION_LOOK, { color: '#22d3ee', y: 100 }],
  ['of another colour', YELLOW, { color: YELLOW.color, y: 100 }],
  ['in another place', { ...YELLOW, y: -300 }, { color: YELLOW.color, y: 100 }],
])('captions stay where the user has put them, with a look %s', async (_, captionLook, look) => {
  const { state, actions } = await open('/a/clip.mp4')
  const own = { ...DEFAULT_CAPTION_LOOK, color: '#22d3ee', y: 100 }
  actions.handleClipsChange([{ ...line('Chào', 0, 1), look: own }])
  actions.handleTile('1', saved('freeform', null, captionLook))
  expect(state.get().videos[0]?.texts[0]?.look).toMatchObject(look)
  // For captions to come, the look is taken as it was saved, with its place.
  expect(state.get().captionLook).toEqual(captionLook)
})

test('a saved design brings the look of captions, and takes it along with one step back', async () => {
  const { state, actions } = await open('/a/clip.mp4')
  actions.handleClipsChange([line('Chào', 0, 1)])
  const looks = () => [state.get().captionLook, state.get().videos[0]?.texts[0]?.look]
  actions.handleTile('1', saved('tiktok-torn', { title: 'Tết' }, YELLOW))
  // The saved look reaches both the captions to come and the one that is there. One step back has
  // to undo both, together with the design.
  expect(looks()).toEqual([YELLOW, YELLOW])
  expect(state.get().sharedConfig).not.toHaveProperty('captionLook')
  actions.handleUndo()
  expect(looks()).toEqual([DEFAULT_CAPTION_LOOK, DEFAULT_CAPTION_LOOK])
  actions.handleRedo()
  expect(looks()).toEqual([YELLOW, YELLOW])
})

test('captions of an earlier version are those that were heard', async () => {
  const heard = { text: 'xin chào', startSec: 1.2, endSec: 3.4 }
  // A draft of version 1 has `subtitles` and no `texts`. They become clips as they are read, cut
  // from 3.4 to the length of 3 and with a capital letter. Their ids are made anew, so the test
  // accepts any.
  const video = { id: 'a', path: '/a/clip.mp4', content: {}, durationSec: 3, subtitles: [heard] }
  titleHost.drafts.title = JSON.stringify({ version: 1, videos: [video] })
  const { state } = await open()
  const captions = [{ ...line('Xin chào', 1.2, 3), id: expect.any(String) }]
  expect(state.get().videos[0]?.texts).toEqual(captions)
})

test('the first video that fails ends the export, and the user is told why', async () => {
  titleHost.problems = { 'other.mov': 'DISK_FULL' }
  const { state, actions, phase, news, atRest } = await open(
    '/a/clip.mp4',
    '/c/other.mov',
    '/b/clip.mp4',
  )
  actions.handleRender()
  // A second call during an export has to do nothing. Otherwise more than two renders would be
  // counted below.
  actions.handleRender()
  expect(phase.get()).toBe('busy')
  await atRest()
  expect(rendered).toHaveLength(2)
  expect(state.get().summary).toMatchObject({
    done: 1,
    total: 3,
    failures: [{ name: 'other.mov', problem: 'DISK_FULL' }],
  })
  // The news counts 2 videos that are lacking: the one that failed and the one after it, which was
  // never begun. The summary lists only the first of them as a failure.
  const lacking = i18n.t('workNews.failed', { count: 2 })
  expect(news?.get()).toMatchObject({ text: expect.stringContaining(lacking), hasFailed: true })
  expect(phase.get()).toBe('settling')
})

test('what was exported well is to be exported again after an edit', async () => {
  const { state, actions, write, atRest } = await open(...CLIPS)
  actions.handleRender()
  await atRest()
  actions.handleAddVideos([]) // the user has closed the file dialog
  expect(state.get().summary).toMatchObject({ done: 3, total: 3 })
  // The summary speaks of titles as they were exported, so the first edit removes it. Adding an
  // empty list before has changed nothing.
  write(0, 'title', 'Tết')
  expect(state.get().summary).toBeNull()
})

test('what is edited during an export is to be exported again', async () => {
  const { state, actions, write, atRest } = await open(...CLIPS)
  write(0, 'title', 'Giảm 50%')
  actions.handleRender()
  write(0, 'title', 'Giảm 70%')
  await atRest()
  expect(rendered).toHaveLength(3)
  // All three were rendered, but the first with `Giảm 50%`, while its title says `Giảm 70%` by
  // now. A summary would claim that everything is up to date.
  expect(state.get().summary).toBeNull()
})

test('no title starts after the end of a video whose file was replaced by a shorter one', async () => {
  const { state, actions, atRest } = await open(...CLIPS)
  actions.handleSharedConfigChange({ ...DEFAULT_FREEFORM_CONFIG, startSec: 5 })
  // Waits for the first length of 12 seconds, with which a start at 5 is fine. Only then does the
  // host report 3 seconds, so the export itself has to notice that the title would start too late.
  await expect.poll(() => state.get().timeLimit?.shortestSec).toBe(12)
  titleHost.secs = 3
  actions.handleRender()
  await atRest()
  expect(rendered).toEqual([])
  expect(state.get()).toMatchObject({ startTooLate: true, summary: null })
  expect(toast.getHistory().at(-1)).toMatchObject({ title: expect.stringContaining('clip.mp4') })
})

test('a project that is closed cancels its export', async () => {
  // No render is ever answered, so the export is surely still running when the project is closed.
  titleHost.silentAfter = 0
  const cancel = vi.fn(titleAnswers.cancel_task)
  answers.cancel_task = cancel
  const { state, actions, stop, atRest } = await open(...CLIPS)
  actions.handleRender()
  // Read before `stop`, while the run is still there to tell its task.
  const taskId = state.get().run?.taskId
  stop()
  expect(cancel).toHaveBeenCalledExactlyOnceWith({ taskId })
  await atRest()
  expect(state.get().summary).toMatchObject({ done: 0, missing: 3 })
})

test('everything is back after a restart, with pictures and with videos whose files are missing', async () => {
  // With 30,000 characters it is over the limit of 20,000 in `titlePictures.ts`, so the draft
  // holds a reference and the picture goes to a draft of its own.
  const picture = `data:image/png;base64,${'A'.repeat(30_000)}`
  const before = await open(...CLIPS)
  const { layers } = DEFAULT_FREEFORM_CONFIG
  const config = { ...DEFAULT_FREEFORM_CONFIG, layers: [createImageLayer(picture), ...layers] }
  before.actions.handleSharedConfigChange(config)
  before.write(2, 'title', 'Tết')
  const timed = { ...line('Chào', 1, 2), lane: 'text', look: YELLOW } as const
  before.actions.handleClipsChange([timed])
  // No clip is in the lane of captions, so this sets only the look of those to come. The restart
  // has to bring it back along with the clip of the text lane.
  before.actions.handleApplyLook({ ...timed, lane: 'caption' }, 'all')
  before.stop()
  await isAllSaved()
  expect(titleHost.drafts.title).not.toContain(picture)

  hostState.files.delete('/c/other.mov')
  const { state, actions, says, atRest } = await open()
  expect(state.get().sharedConfig).toEqual(config)
  expect(says('title')[2]).toBe('Tết')
  expect(state.get()).toMatchObject({ captionLook: YELLOW, selectedVideo: { texts: [timed] } })
  await expect.poll(() => state.get().videos[2]?.fault).toBe('FILE_GONE')
  actions.handleRender()
  await atRest()
  // The host gets the picture itself, not the reference that stands for it in the draft. Only two
  // videos are rendered, since the file of the third is gone.
  expect(rendered.map(({ config }) => config.layers[0]?.image)).toEqual([picture, picture])
  expect(state.get().summary).toMatchObject({
    done: 2,
    total: 3,
    failures: [{ name: 'other.mov', fault: 'FILE_GONE' }],
  })
})

const replaceFile = (path: string, size?: number) => {
  // Without a size, or with 0, the file is deleted. The files in `CLIPS` have a size of 1, so a
  // size of 2 marks one as replaced.
  if (size) hostState.files.set(path, { url: '', size })
  else hostState.files.delete(path)
  dispatchEvent(new Event('focus')) // the user comes back from another program
}

// Each row names what changes after the restart, how it is done, and which of the three old videos
// are due again because of it. A design or a format concerns all of them, a text or a file only
// its own video.
test.each<[string, (work: Awaited<ReturnType<typeof open>>) => void, due: string[]]>([
  ['nothing', () => {}, []],
  ['a text', ({ write }) => write(1, 'title', 'Tết'), ['/b/clip.mp4']],
  [
    'the design',
    ({ state, actions }) =>
      actions.handleSharedConfigChange({ ...state.get().sharedConfig, startSec: 1 }),
    CLIPS,
  ],
  ['the format', ({ actions }) => actions.handleFormatChange('mkv'), CLIPS],
  ['the file of a video', () => replaceFile('/c/other.mov', 2), ['/c/other.mov']],
  [
    'an exported file, which is deleted',
    () => replaceFile('/shop/title-card/clip-title-card.mp4'),
    ['/a/clip.mp4'],
  ],
])('a day later only what is new is to be exported, and what depends on %s', async (...row) => {
  const [, change, due] = row
  hostState.files.set('/shop', { url: '', size: 0 })
  // Long enough to be replaced by a reference, which is also what the recipe of an export
  // contains. After the restart the same picture has to lead to the same reference, or all videos
  // would be due in each row.
  const picture = `data:image/png;base64,${'D'.repeat(30_000)}`
  const before = await open(...CLIPS)
  const { layers } = DEFAULT_FREEFORM_CONFIG
  const design = { ...DEFAULT_FREEFORM_CONFIG, layers: [createImageLayer(picture), ...layers] }
  before.actions.handleSharedConfigChange(design)
  before.write(0, 'title', 'Giảm 50%')
  before.actions.handleRender()
  await before.atRest()
  before.stop()
  await isAllSaved()

  // Was never exported, so it is due in each row, even in the one where nothing changes.
  const work = await open('/new/clip.mp4')
  change(work)
  const dueNow = () => {
    const { videos, exported } = work.state.get()
    // `includes` compares objects, so `exported` has to hold the very videos of the list and not
    // copies of them.
    return videos.filter((video) => !exported.includes(video)).map(({ path }) => path)
  }
  // Polled, because whether the files are still as they were is only found out after the change.
  await expect.poll(dueNow).toEqual([...due, '/new/clip.mp4'])
})

test('a look at other designs changes none, and what is written meanwhile goes along', async () => {
  const picture = `data:image/png;base64,${'E'.repeat(30_000)}`
  const work = await open('/a/clip.mp4')
  const { state, actions, write, stop } = work
  // The name of the present tile goes into the id of the logo. That way the test can tell later
  // whose design it is looking at, although the picture is the same in each.
  const addLogo = () => {
    const { layers, ...design } = state.get().sharedConfig as FreeformConfig
    const logo = createImageLayer(picture, `logo of ${state.get().tiles.freeform}`)
    actions.handleSharedConfigChange({ ...design, layers: [...layers, logo] })
  }
  const logoIn = ({ layers }: FreeformConfig) => layers.find(({ image }) => image === picture)?.id
  const torn = TITLE_PRESETS.find(({ id }) => id === 'torn')?.config
  addLogo()
  actions.handleTile('torn')
  write(0, 'torn-title', 'Tết')
  addLogo()
  // Its layers can't be told from those of the tile `torn`. The changes have to be kept by tile,
  // or the two designs would overwrite each other.
  actions.handleTile('1', saved('freeform', torn)) // whose layers are those of the other
  addLogo()
  actions.handleTile('2', saved('freeform', torn))
  for (const id of ['news', 'intro', 'tiktok-news', 'comment']) actions.handleTile(id)
  // Nothing was changed in the design of tile `2`, so it was forgotten when the next tile was
  // chosen. Tile `1` has a logo, so what it was made from is kept.
  expect(Object.keys(state.get().saved)).toEqual(['1']) // each would be stored with every change
  write(0, 'comment-text', 'Tết 2027')
  stop()
  await isAllSaved()
  expect(titleHost.drafts.title).not.toContain(picture)

  const later = await open()
  // `torn` comes twice, to show that its design is also there after the others have been chosen in
  // between.
  for (const id of ['torn', '1', 'freeform', 'torn']) {
    later.actions.handleTile(id)
    expect(logoIn(later.state.get().sharedConfig as FreeformConfig)).toBe(`logo of ${id}`)
  }
  // Written under the tile `comment`, it has replaced the older `Tết`. Texts belong to the videos
  // and go with them from design to design.
  expect(later.says('torn-title')).toEqual(['Tết 2027'])
  // Removes the logo from the design but not the text, which is no part of it.
  later.actions.handleOriginal()
  expect(later.state.get().sharedConfig).toMatchObject({ layers: torn?.layers })
  expect(later.says('torn-title')).toEqual(['Tết 2027'])
  later.actions.handleStartOver()
  // The tile has to be given its saved design again, as for the first time. It comes without the
  // logo, since nothing is left of the changes.
  later.actions.handleTile('1', saved('freeform', torn))
  expect(later.state.get()).toMatchObject({ sharedConfig: { layers: torn?.layers }, changed: {} })
})

test('a design of an earlier version is the user’s own of the one that it was made from', async () => {
  const [torn] = TITLE_PRESETS
  // This draft has no `tiles`, so the tile is found by comparing the design with the presets. The
  // start of 3 seconds then counts as a change to `torn` and survives the visit to `news`.
  const freeform = { ...torn?.config, startSec: 3 }
  titleHost.drafts.title = JSON.stringify({ version: 1, designs: { freeform }, videos: [] })
  const { state, actions } = await open()
  for (const id of ['news', 'torn']) actions.handleTile(id)
  expect(state.get().sharedConfig.startSec).toBe(3)
})

test('without its picture a design is not exported, and has it again as soon as that is back', async () => {
  const picture = `data:image/png;base64,${'C'.repeat(30_000)}`
  const reference = `picture:${crypto.randomUUID()}`
  const logo = { ...createImageLayer(picture), name: 'Logo' }
  const { layers, ...design } = DEFAULT_FREEFORM_CONFIG
  const before = await open(...CLIPS)
  before.actions.handleSharedConfigChange({ ...design, layers: [logo, ...layers] })
  before.stop()
  await isAllSaved()
  const { title = '' } = titleHost.drafts
  // Pictures stay known for the whole run, even after `stop`, so removing their draft would not be
  // enough. A new reference is one that nothing was ever kept for.
  titleHost.drafts.title = title.replace(/picture:[\da-f-]+/, reference) // unknown in this run

  const { state, actions, stop } = await open()
  expect(state.get()).toMatchObject({ canRender: false, missingPictures: [{ name: 'Logo' }] })
  // Any change will do here, for it makes the draft be stored while the picture is missing. The
  // reference must be written back as it is, or the picture could never be found again.
  actions.handleFormatChange('mov')
  stop()
  await isAllSaved()
  expect(titleHost.drafts.title).toContain(reference)
  // The picture is back under the reference that the design still has. Opening the project once
  // more is enough to join them.
  titleHost.drafts['title-pictures'] = JSON.stringify({ [reference]: picture })
  const { state: later } = await open()
  expect(later.get()).toMatchObject({ canRender: true, missingPictures: [] })
  expect(later.get().sharedConfig).toMatchObject({ layers: [logo, {}, {}] })
})

test('no design is stored before its pictures', async () => {
  const picture = `data:image/png;base64,${'B'.repeat(30_000)}`
  const saved: string[] = []
  let isFull = true
  answers['draft:save'] = async ({ name }) => {
    // Only the store of the pictures fails. The title would be accepted, so the empty list below
    // shows that its save was not even tried.
    if (isFull && name === 'title-pictures') throw Object.assign(new Error(), { name: 'IoError' })
    saved.push(name)
  }
  const { actions } = await open()
  actions.handleSharedConfigChange({
    ...DEFAULT_FREEFORM_CONFIG,
    layers: [createImageLayer(picture)],
  })
  expect(await isAllSaved()).toBe(false)
  expect(saved).toEqual([])
  isFull = false
  // Asking again also tries again what has failed, now with success and in the right order.
  expect(await isAllSaved()).toBe(true)
  expect(saved).toEqual(['title-pictures', 'title'])
})

test('videos that arrive late join a project that is closed by now', async () => {
  const { stop } = await open('/a/clip.mp4')
  stop()
  // No work is open for the project at this point, so the video has to get into what is stored,
  // where the next `open` finds it after the one that was there.
  await addTitleVideos('/shop', ['/import/late.mp4'])
  const { state } = await open()
  expect(state.get().videos.map(({ path }) => path)).toEqual(['/a/clip.mp4', '/import/late.mp4'])
})
