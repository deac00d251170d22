import { useQuery } from '@tanstack/react-query'
import { useEffect, useState } from 'react'
import { mergeFreeformConfig } from '../../../../common/titles/freeformConfig'
import { answers, hostState } from '../../../gallery/fakeHost'
import { Scenes } from '../../../gallery/Sample'
import { LONG_NAME } from '../../../gallery/sampleData'
import { makeSampleFiles } from '../../../gallery/sampleFiles'
import { sampleThumbnail } from '../../../gallery/sampleThumbnail'
import { Button } from '../../../kit/controls/Button'
import { keepWorking, startWork } from '../../../project/work'
import { carryTexts } from '../design/layerTexts'
import { createBoxLayer, createImageLayer, createTextLayer } from '../design/newLayers'
import { DEFAULT_FREEFORM_CONFIG, TITLE_PRESETS } from '../design/presets'
import { TitleEditorModal } from '../editor/TitleEditorModal'
import { titleWork, useTitleCardStore } from '../titleWork'
import { resetTitleHost, titleAnswers } from './fakeTitleHost'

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
}

const row = (number: number) => `[data-slot=title-timeline] button:nth-of-type(${number})`
const says: Scene['says'] = ['Váy hoa 199k, mua hai giảm thêm 20%', 'Chỉ hôm nay']
const NAMES = ['Váy hoa.mp4', `${LONG_NAME}.mp4`, 'IMG_2041.MOV']
const preset = (id: string) => TITLE_PRESETS.find((one) => one.id === id)?.config
const EIGHT = {
  layers: Array.from({ length: 8 }, (_, index) => ({
    ...createTextLayer(`${index}`),
    y: 0.1 + index / 10,
    fontSize: 60,
    start: index / 2,
  })),
}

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
  'An hour': { secs: 3600, says },
  'File gone': { file: 'gone', says },
  'Not to be played': { file: 'unplayable', says },
}

const usual = { ...answers }
let stopWork = () => {}

/** Begins the work of a project with these videos. */
async function openScene(name: string): Promise<string[]> {
  const { names = NAMES, design, says, file, secs = 12 } = SCENES[name] as Scene
  const paths = names.map((one) => `/clips/${one}`)
  const [first = ''] = paths
  await makeSampleFiles(paths)
  if (file === 'gone') hostState.files.delete(first)
  if (file === 'unplayable') hostState.files.set(first, { url: 'data:video/avi,', size: 1 })

  const freeform = mergeFreeformConfig(design)
  const [title, sub] = says ?? []
  const texts = says
    ? carryTexts(JSON.stringify({ title, sub }), DEFAULT_FREEFORM_CONFIG, freeform)
    : ''
  const videos = paths.map((path, index) => ({
    ...{ id: path, path, durationSec: secs, contentEdited: false },
    content: { texts: index === 0 ? texts : '' },
  }))
  const draft = { version: 1, designs: { 'tiktok-torn': null, freeform }, videos }
  Object.assign(answers, usual, titleAnswers)
  resetTitleHost({ secs, drafts: { title: JSON.stringify(draft) } })
  stopWork()
  stopWork = keepWorking(await startWork([titleWork], { id: 'p1', dir: '/shop' }), () => {})
  return paths
}

async function press(selector: string) {
  const find = () => document.querySelector<HTMLElement>(`[role=dialog] ${selector}`)
  while (!find()) await new Promise(requestAnimationFrame)
  find()?.click()
}

/** The editor of titles. */
export const TitleEditorPage = () => (
  <Scenes scenes={SCENES}>{(scene, name) => <EditorScene name={name} {...scene} />}</Scenes>
)

function EditorScene({ name, presses = [] }: Scene & { name: string }) {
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
    presses.reduce((before, next) => before.then(() => press(next)), Promise.resolve())
  }, [presses])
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
