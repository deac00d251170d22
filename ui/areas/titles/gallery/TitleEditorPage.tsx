/*
 * Shows the title editor in named scenes, each on a fake host. openScene turns the data of a scene
 * into sample files, a draft and answers of the host, and starts the title work from them. Only
 * when its query has given the paths is the editor mounted, which then does the presses of the
 * scene one after the other. Answers, host state and the running work are shared by the whole
 * module, so each scene sets them anew before it starts its own work.
 */
import { useQuery } from '@tanstack/react-query'
import { useEffect, useState } from 'react'
import { mergeFreeformConfig } from '../../../../common/titles/freeformConfig'
import { newAccount } from '../../../../service/state'
import type { KeptTemplate } from '../../../../service/titleTemplates'
import { queryClient } from '../../../client/queryClient'
import {
  answerNext,
  answers,
  hostState,
  onlineState,
  serviceState,
} from '../../../gallery/fakeHost'
import { Scenes } from '../../../gallery/Sample'
import { LONG_NAME } from '../../../gallery/sampleData'
import { makeSampleFiles } from '../../../gallery/sampleFiles'
import { sampleThumbnail } from '../../../gallery/sampleThumbnail'
import { Button } from '../../../kit/controls/Button'
import { keepWorking, startWork } from '../../../project/work'
import type { TextClip, TextLane } from '../clips/textClip'
import { carryTexts } from '../design/layerTexts'
import { createBoxLayer, createImageLayer, createTextLayer } from '../design/newLayers'
import { DEFAULT_FREEFORM_CONFIG, TITLE_PRESETS } from '../design/presets'
import { TitleEditorModal } from '../editor/TitleEditorModal'
import { titleWork, useTitleCardStore } from '../work/titleWork'
import { resetTitleHost, titleAnswers, type titleHost } from './fakeTitleHost'

interface Scene {
  design?: object
  /** What the first video says. */
  says?: [title: string, sub: string]
  names?: string[]
  secs?: number
  /** What the user then presses, one after the other. */
  presses?: string[]
  /** What is wrong with the first video. */
  file?: 'gone' | 'unplayable'
  /** The designs that the service keeps, with their names; null where it fails. */
  saved?: Record<string, Partial<KeptTemplate>> | null
  /** In the first video. */
  texts?: Partial<TextClip>[]
  host?: Partial<typeof titleHost>
}

/**
 * Counts from 1, as CSS does: row(1) is what the scene of the whole title presses.
 */
const row = (number: number) => `[data-slot=title-timeline] button:nth-of-type(${number})`
const says: Scene['says'] = ['Váy hoa 199k, mua hai giảm thêm 20%', 'Chỉ hôm nay']
const NAMES = ['Váy hoa.mp4', `${LONG_NAME}.mp4`, 'IMG_2041.MOV']
const preset = (id: string) => TITLE_PRESETS.find((one) => one.id === id)?.config
/**
 * Spread evenly, so that the texts overlap in time but not in place: the first is at y 0.1 from
 * second 0, the last at about 0.8 from second 3.5.
 */
const EIGHT = {
  layers: Array.from({ length: 8 }, (_, index) => ({
    ...createTextLayer(`${index}`),
    y: 0.1 + index / 10,
    fontSize: 60,
    start: index / 2,
  })),
}

/**
 * The second tab of a list that itself lies in a tab panel, unlike `tab` below, which takes the
 * first match in the whole dialog.
 */
const SAVED_TAB = '[role=tabpanel] [role=tab]:nth-of-type(2)'
const minh = newAccount('Minh Thảo')
const savedDesign = (config: object) => ({ config: JSON.stringify(config) })
/**
 * The keys serve as both name and id. Whatever an entry leaves out, such as its owner, is filled
 * in by keepTemplates with values of the signed-in user.
 */
const SAVED: Scene['saved'] = {
  'Tiêu đề review son': savedDesign({ layers: [createImageLayer(sampleThumbnail(7), 'image')] }),
  [LONG_NAME.slice(0, 60)]: { ...savedDesign(preset('news') ?? {}), shared: true },
  'Khung giá sốc': {
    ...savedDesign(preset('gradient') ?? {}),
    ownerId: minh.user.id,
    shared: true,
  },
  Trống: savedDesign({ layers: [] }),
  'Khung viền mới': { ...savedDesign({ version: 99 }), shared: true },
}
const SAID = [
  'Chào cả nhà mình nha',
  'Hôm nay shop có váy hoa mới về',
  'Vải mát lắm, mặc cả ngày không nhăn',
  'Ai thích thì chốt đơn liền tay nhé 😍',
]
/**
 * The id is made of lane and start, so two clips of one lane must not start together. The scene
 * with one subtitle finds its clip by such an id, `caption-0`.
 */
const timed = (lane: TextLane, text: string, startSec: number, endSec: number) => ({
  id: `${lane}-${startSec}`,
  lane,
  text,
  startSec,
  endSec,
})
/**
 * A clip begins every 3 seconds and lasts 2.6, which leaves gaps of 0.4. With 100 clips the last
 * ends at 299.6, which is why that scene has videos of 300 seconds. The sentences repeat after the
 * fourth.
 */
const said = (count: number) =>
  Array.from({ length: count }, (_, index) =>
    timed('caption', SAID[index % SAID.length] ?? '', index * 3, index * 3 + 2.6),
  )
/**
 * All of these end within the usual 12 seconds: the last subtitle runs from 9 to 11.6.
 */
const texts = [...said(4), timed('text', 'Chỉ 199k', 1, 4), timed('text', '', 6, 8)]
const tab = (number: number) => `[role=tab]:nth-of-type(${number})`

const SCENES: Record<string, Scene> = {
  'First visit': {},
  Written: { says, presses: [row(2)] },
  'Torn paper': { design: preset('torn'), says, presses: [row(6)] },
  Comment: { design: preset('comment'), says, presses: [row(3)] },
  'Dark intro': { design: preset('intro'), says },
  'An image': {
    design: { layers: [createImageLayer(sampleThumbnail(7), 'image')] },
    presses: [row(2)],
  },
  'A shape': { design: { layers: [createBoxLayer('box')] }, presses: [row(2)] },
  'The whole title': { says, presses: [row(1)] },
  'Begins too late': { design: { startSec: 20 }, presses: [row(1)] },
  'Eight texts': { design: EIGHT, says },
  'No layers': { design: { layers: [] } },
  'One video': { names: NAMES.slice(0, 1), says },
  '30 videos': {
    names: Array.from({ length: 30 }, (_, index) => `Mặc thử ngoài trời ${index + 1}.mp4`),
  },
  Subtitles: { says, texts, presses: [tab(3)] },
  'A subtitle': {
    says,
    texts,
    presses: [tab(3), '[for=title-clip-caption-0]', '[data-selected] button'],
  },
  'No subtitles': { says, host: { knowsWords: false }, presses: [tab(3)] },
  '100 subtitles': { says, texts: said(100), secs: 300, presses: [tab(3)] },
  'An hour': { secs: 3600, says },
  'File gone': { file: 'gone', says, texts },
  'Saved designs': { saved: SAVED, presses: [SAVED_TAB] },
  'None saved': { presses: [SAVED_TAB] },
  'Not to be loaded': { saved: null, presses: [SAVED_TAB] },
  'A design to save': {
    saved: SAVED,
    says,
    presses: [row(1), '[role=tabpanel] [data-slot=button]'],
  },
  'Not to be played': { file: 'unplayable', says },
}

/**
 * Copied while the module loads, so that each scene can put back the answers that were replaced
 * since.
 */
const usual = { ...answers }
let stopWork = () => {}

/** Begins the work of a project with these videos. */
async function openScene(name: string): Promise<string[]> {
  // Without a length of its own, a scene has videos of 12 seconds. The length goes to both the
  // draft and the host, which should agree.
  const { names = NAMES, design, says, file, texts, host, secs = 12 } = SCENES[name] as Scene
  keepTemplates(SCENES[name]?.saved)
  const paths = names.map((one) => `/clips/${one}`)
  const [first = ''] = paths
  await makeSampleFiles(paths)
  // The draft below still names this path, so the work has a video whose file is missing.
  if (file === 'gone') hostState.files.delete(first)
  if (file === 'unplayable') hostState.files.set(first, { url: 'data:video/avi,', size: 1 })

  // The words are first written for the ids of the default design, `title` and `sub`, and then
  // carried over to the layers of this design, whose ids may be others.
  const freeform = mergeFreeformConfig(design)
  const [title, sub] = says ?? []
  const own = says
    ? carryTexts(JSON.stringify({ title, sub }), DEFAULT_FREEFORM_CONFIG, freeform)
    : ''
  // Only the first video gets words and clips; the path of each doubles as its id.
  const videos = paths.map((path, index) => ({
    id: path,
    path,
    durationSec: secs,
    contentEdited: false,
    content: { texts: index === 0 ? own : '' },
    ...(index === 0 && { texts }),
  }))
  const draft = { version: 1, designs: { 'tiktok-torn': null, freeform }, videos }
  // Later sources win: first the usual answers come back, then those for titles go over them. This
  // and the host's draft must be in place before the work starts.
  Object.assign(answers, usual, titleAnswers)
  resetTitleHost({ ...host, secs, drafts: { title: JSON.stringify(draft) } })
  // Ends what keepWorking began for the scene before, else two works would be kept going at once.
  stopWork()
  stopWork = keepWorking(await startWork([titleWork], { id: 'p1', dir: '/shop' }), () => {})
  return paths
}

/**
 * The default stands in for a scene that says nothing of saved designs. Null is not replaced by
 * it, and so still means that the service fails.
 */
function keepTemplates(saved: Scene['saved'] = {}) {
  // The cache outlives a scene, so designs of the last one could otherwise show up in this one.
  queryClient.removeQueries({ queryKey: ['title-templates'] })
  const fail = () => new Response(null, { status: 503 })
  // Two failures are lined up, so that a second request does not succeed either.
  if (!saved) for (const _ of ['first', 'again']) answerNext('/server/title-templates', fail)
  const { user, teams } = serviceState
  onlineState.accounts = [serviceState, minh]
  // The template is spread last, so that its own owner or `shared` wins over the values above it.
  onlineState.titleTemplates = Object.entries(saved ?? {}).map(([name, template]) => ({
    id: name,
    name,
    templateId: 'freeform',
    config: '',
    shared: false,
    teamId: teams[0]?.teamId ?? '',
    ownerId: user.id,
    ...template,
  }))
}

async function press(selector: string) {
  const find = () => document.querySelector<HTMLElement>(`[role=dialog] ${selector}`)
  // The dialog and its parts appear some time after the press before, so this looks again in each
  // frame. There is no time limit: a selector that never matches holds back all presses after it.
  while (!find()) await new Promise(requestAnimationFrame)
  find()?.click()
}

/** The editor of titles. */
export const TitleEditorPage = () => (
  <Scenes scenes={SCENES}>{(scene, name) => <EditorScene name={name} {...scene} />}</Scenes>
)

function EditorScene({ name, presses = [] }: Scene & { name: string }) {
  // A query serves here to run the set-up once per visit. As its data never goes stale, coming
  // back to the window does not reset the scene while it is in use.
  const { data: paths } = useQuery({
    queryKey: ['title-editor', name],
    queryFn: () => openScene(name),
    staleTime: Number.POSITIVE_INFINITY,
    gcTime: 0, // each visit begins anew
  })
  return paths && <Editor paths={paths} presses={presses} />
}

function Editor({ paths, presses }: { paths: string[]; presses: string[] }) {
  const { actions } = useTitleCardStore()
  const [activePath, setActivePath] = useState(paths[0] ?? null)
  useEffect(() => {
    // Each press waits for the one before, as it may need what that one has opened. The array
    // comes from SCENES and stays the same object, so a new render does not press again.
    presses.reduce((before, next) => before.then(() => press(next)), Promise.resolve())
  }, [presses])
  // On null the editor has no active path, but the work keeps the video that was selected last.
  function open(path: string | null) {
    if (path) actions.handleSelectVideo(path)
    setActivePath(path)
  }
  return (
    <main className="p-6">
      <h1 className="sr-only">Title editor</h1>
      <Button onClick={() => open(paths[0] ?? null)}>Open</Button>
      <TitleEditorModal activePath={activePath} onActivePathChange={open} />
    </main>
  )
}
