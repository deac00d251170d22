/*
 * Shows the editor dialog in chosen states, each reached by preparing a fake host and then
 * pressing real buttons. Picking a scene runs a query that makes the sample files, fills the host
 * with a draft and starts the work of the project. Only when the query has given the paths is the
 * editor mounted, with the first video open. An effect then presses the listed selectors in order.
 * Host answers, cached queries and running work are shared by the whole page, so each start resets
 * them.
 */
import { useQuery } from '@tanstack/react-query'
import { useEffect, useState } from 'react'
import { DEFAULT_SCENE_EDITS, type SceneEdits } from '../../../../common/scenes/edits'
import { queryClient } from '../../../client/queryClient'
import { answers, hostState } from '../../../gallery/fakeHost'
import { Scenes } from '../../../gallery/Sample'
import { LONG_NAME } from '../../../gallery/sampleData'
import { makeSampleFiles } from '../../../gallery/sampleFiles'
import { Button } from '../../../kit/controls/Button'
import { cancelPublicModel } from '../../../media/publicModels'
import { OpenProjectContext } from '../../../project/activeProject'
import { keepWorking, startWork } from '../../../project/work'
import { SceneEditorDialog } from '../editor/SceneEditorDialog'
import { toTypedCuts } from '../editor/trimming'
import { sceneWork } from '../work/sceneWork'
import { resetSceneHost, sceneAnswers, type sceneHost } from './fakeSceneHost'

/**
 * The cuts, edits and file state concern the first video alone; the others are plain and have
 * never been searched for cuts.
 */
interface Scene {
  /** In seconds, of the first video. */
  cuts?: number[]
  edits?: Partial<SceneEdits>
  names?: string[]
  /** What the user then presses, one after the other. */
  presses?: string[]
  softCuts?: (typeof sceneHost)['softCuts']
  /** What is wrong with the first video. */
  file?: 'gone' | 'unplayable'
}

/**
 * Counted from 1, as CSS does. The numbers in the scenes depend on the order of the buttons in the
 * dialog.
 */
const tool = (number: number) => `nav button:nth-of-type(${number})`
const editPart = (number: number) => `[data-slot=part-chip]:nth-of-type(${number}) [aria-pressed]`
const AUTO_SPLIT_SETTINGS = '[data-slot=auto-split] [data-slot=popover-trigger]'
const SWITCH = '[role=switch]:not([data-disabled])'
const cuts = [1, 1.8]
/**
 * The mark of 1.4 lies between the cuts at 1 and 1.8, so these edits belong to the second part,
 * which the scene then presses.
 */
const own: Partial<SceneEdits> = {
  overrides: [{ mark: 1.4, patch: { rotate: 90, volume: 0.5 } }],
}
const NAMES = ['Váy hoa.mp4', `${LONG_NAME}.mp4`, 'IMG_2041.MOV']

/**
 * The sample videos last 3 seconds, so all times must stay below that. In the largest scene the 59
 * cuts run from 0.05 to 2.95 and make 60 parts.
 */
const SCENES: Record<string, Scene> = {
  'One part': { names: NAMES.slice(0, 1) },
  'Several parts': { cuts, edits: { dropped: [1.4], trimStart: 0.3 }, presses: [editPart(3)] },
  'A part on its own': { cuts, edits: own, presses: [editPart(2), tool(4)] },
  Cropping: {
    edits: { crop: { x: 0.1, y: 0.3, width: 0.8, height: 0.45 }, cropPreset: 'custom' },
    presses: [tool(3)],
  },
  'Cropping, turned': {
    edits: { crop: { x: 0, y: 0.2, width: 1, height: 0.3164 }, cropPreset: '9:16', rotate: 90 },
    presses: [tool(3)],
  },
  Volume: { presses: [tool(2)] },
  Mirror: { edits: { flipH: true }, presses: [tool(5)] },
  Resolution: { presses: [tool(6)] },
  Speed: { edits: { speed: 1.5 }, presses: [tool(7)] },
  Loop: { edits: { loop: 7 }, presses: [tool(8)] },
  'Soft changes, to download': { presses: [AUTO_SPLIT_SETTINGS, SWITCH] },
  'Soft changes, downloading': {
    presses: [AUTO_SPLIT_SETTINGS, SWITCH, '[data-slot=model-offer] button'],
  },
  'Soft changes': { softCuts: 'ready', presses: [AUTO_SPLIT_SETTINGS, SWITCH] },
  'Soft changes, unusable': {
    softCuts: 'unusable',
    presses: [AUTO_SPLIT_SETTINGS, SWITCH],
  },
  Busy: { cuts, presses: ['[data-slot=auto-split] button:nth-of-type(2)'] },
  'File gone': { cuts, file: 'gone' },
  'Not to be played': { cuts, file: 'unplayable' },
  '30 videos, 60 parts': {
    names: Array.from({ length: 30 }, (_, index) => `Mặc thử ngoài trời ${index + 1}.mp4`),
    cuts: Array.from({ length: 59 }, (_, index) => (index + 1) / 20),
  },
}

const project = { id: 'p1', dir: '/shop' }
/**
 * A copy from before any scene was opened, so that the answers can be put back.
 */
const usual = { ...answers }
let stopWork = () => {}

/** Begins the work of a project with these videos. */
async function openScene(name: string): Promise<string[]> {
  const { names = NAMES, file, edits, softCuts = 'missing', ...scene } = SCENES[name] as Scene
  // The same paths serve as names of the sample files and as paths in the draft; they must match
  // for a video to be found.
  const paths = names.map((one) => `/clips/${one}`)
  const [first = ''] = paths
  await makeSampleFiles(paths)
  // Only after the files are made, or it would be there again. The draft still lists the path.
  if (file === 'gone') hostState.files.delete(first)
  if (file === 'unplayable') hostState.files.set(first, { url: 'data:video/avi,', size: 1 })

  // The player prefers a known length to the loaded one, so parts can be worked out even for a
  // file that cannot be loaded.
  const known = { durationSecs: 3, width: 360, height: 640 }
  // The index serves as base name and keeps it unique. For later videos the last spread adds
  // nothing, so their cuts stay null.
  const videos = paths.map((path, index) => ({
    path,
    baseName: `${index}`,
    cuts: null,
    edits: DEFAULT_SCENE_EDITS,
    ...known,
    ...(index === 0 && {
      cuts: scene.cuts ? toTypedCuts(scene.cuts) : null,
      edits: { ...DEFAULT_SCENE_EDITS, ...edits },
    }),
  }))
  // The usual answers come first, so that those for scenes win where both have one.
  Object.assign(answers, usual, sceneAnswers)
  resetSceneHost({ draft: { version: 1, videos }, silentAfter: 0, softCuts })
  // An earlier scene may have begun to download the model. That is cancelled and its cached state
  // dropped, so that this scene starts from its own softCuts.
  cancelPublicModel('softCuts')
  queryClient.removeQueries({ queryKey: ['publicModel'] })
  // The work of the scene before must end here, or two would run for the same project.
  stopWork()
  stopWork = keepWorking(await startWork([sceneWork], project), () => {})
  return paths
}

async function press(selector: string) {
  // Looks only inside the dialog, so the page's own buttons are out of reach.
  const find = () => document.querySelector<HTMLElement>(`[role=dialog] ${selector}`)
  // Looks again on each frame, because what a press opens may be drawn later. The selector has to
  // match at some point, as the presses after it wait.
  while (!find()) await new Promise(requestAnimationFrame)
  find()?.click()
}

/** The editor of scenes, with a host that never finishes to look for cuts. */
export const SceneEditorPage = () => (
  <Scenes scenes={SCENES}>{(scene, name) => <EditorScene name={name} {...scene} />}</Scenes>
)

function EditorScene({ name, presses = [] }: Scene & { name: string }) {
  // Never stale, so the query is not repeated by itself while the scene is open; that would start
  // the work anew under the user.
  const { data: paths } = useQuery({
    queryKey: ['scene-editor', name],
    queryFn: () => openScene(name),
    staleTime: Number.POSITIVE_INFINITY,
    gcTime: 0, // each visit begins anew
  })
  return (
    paths && (
      <OpenProjectContext value={project}>
        <Editor paths={paths} presses={presses} />
      </OpenProjectContext>
    )
  )
}

function Editor({ paths, presses }: { paths: string[]; presses: string[] }) {
  // The paths are there before this is mounted, so the first video is open at once. The button
  // brings it back after the dialog is closed.
  const [activePath, setActivePath] = useState(paths[0] ?? null)
  useEffect(() => {
    // Chains the presses, each waiting until the one before has found its element and clicked it.
    // The lists come from the constant scenes and stay the same objects, so drawing again does not
    // repeat the presses.
    presses.reduce((before, next) => before.then(() => press(next)), Promise.resolve())
  }, [presses])
  return (
    <main className="p-6">
      <h1 className="sr-only">Scene editor</h1>
      <Button onClick={() => setActivePath(paths[0] ?? null)}>Open</Button>
      <SceneEditorDialog activePath={activePath} onActivePathChange={setActivePath} />
    </main>
  )
}
