/*
 * Shows the editor's media panel in a set of named scenes, on top of the gallery's fake host.
 * Showing a scene runs `openScene` through a query: it lays out the sample files, ends the work of
 * the scene before, starts new work and imports the files into it. The panel is rendered only once
 * all that is done, so it finds its project open and its files imported.
 */
import { useQuery } from '@tanstack/react-query'
import { type answers as Answers, answers, hostState } from '../../../gallery/fakeHost'
import { Scenes } from '../../../gallery/Sample'
import { LONG_NAME, sampleFilm } from '../../../gallery/sampleData'
import { makeSampleFiles } from '../../../gallery/sampleFiles'
import { sampleThumbnail } from '../../../gallery/sampleThumbnail'
import { OpenProjectContext } from '../../../project/activeProject'
import { keepWorking, startWork, workIn } from '../../../project/work'
import { addAssetClip } from '../document/assetClips'
import { MediaPanel } from '../media/MediaPanel'
import { changeMediaView, type mediaView } from '../work/editorView'
import { editorWork } from '../work/editorWork'

interface Scene {
  names?: string[]
  view?: Partial<ReturnType<typeof mediaView.get>>
  /** These files are gone. */
  gone?: string[]
}

const FILMS = ['Váy hoa.mp4', `${LONG_NAME}.mp4`, 'IMG_2041.MOV']
const PHOTOS = ['Ảnh bìa.jpg', 'logo.png']
const NAMES = [...FILMS, ...PHOTOS, 'Nhạc nền.mp3']

const SCENES: Record<string, Scene> = {
  Files: { names: NAMES },
  List: { names: NAMES, view: { layout: 'list' } },
  Found: { names: NAMES, view: { query: 'img' } },
  'Nothing found': { names: NAMES, view: { query: 'quần jean' } },
  Gone: { names: NAMES, gone: [FILMS[0] ?? '', PHOTOS[0] ?? ''] },
  'Gone, in a list': { names: NAMES, gone: FILMS, view: { layout: 'list' } },
  Empty: {},
  'A hundred files': {
    names: Array.from({ length: 100 }, (_, index) => `Mặc thử ngoài trời ${index + 1}.mp4`),
  },
}

const hostAnswers: typeof Answers = {
  'draft:load': () => null,
  'editor:note_imports': () => undefined,
  'editor:keep_media': ({ path }) => path.replace('/clips', '/shop/editor/media'),
  // A file that is there lasts 75 seconds, one that is gone 0.
  probe_media: ({ filePath }) => sampleFilm(filePath, hostState.files.has(filePath) ? 75 : 0),
}

const PROJECT = { id: 'p1', dir: '/shop' }

/**
 * Ends the work of the scene that is open, and does nothing until there is one. It is kept outside
 * the component because each scene has to end what another one began.
 */
let stopWork = () => {}

async function openScene({ names = [], gone = [], view }: Scene) {
  const paths = names.map((name) => `/shop/${name}`)
  await makeSampleFiles(paths)
  for (const [index, path] of paths.entries()) {
    if (/(jpg|png)$/.test(path)) hostState.files.set(path, { url: sampleThumbnail(index), size: 1 })
  }
  // Before the import below, so that these files are already missing when they are probed.
  for (const name of gone) hostState.files.delete(`/shop/${name}`)
  Object.assign(answers, hostAnswers)
  stopWork()
  // Every setting is given, with those of the scene on top, or the search or layout of the scene
  // before would stay.
  changeMediaView({ layout: 'grid', query: '', closed: [], ...view })
  stopWork = keepWorking(await startWork([editorWork], PROJECT), () => {})
  const work = workIn('/shop', editorWork)
  await work?.actions.importFiles(paths)
  // The first file gets a clip, so that one asset is in use beside the unused ones. `Empty` has no
  // assets and skips this.
  const [used] = work?.document.get().assets ?? []
  if (used) work?.actions.edit(addAssetClip, used.id)
  return true
}

export const EditorMediaPage = () => (
  <Scenes scenes={SCENES}>{(scene, name) => <Panel name={name} scene={scene} />}</Scenes>
)

function Panel({ name, scene }: { name: string; scene: Scene }) {
  const { data: isOpen } = useQuery({
    queryKey: ['editor-media', name],
    // `openScene` returns true because a query may not resolve to undefined.
    queryFn: () => openScene(scene),
    staleTime: Number.POSITIVE_INFINITY,
    gcTime: 0, // each visit begins anew
  })
  return (
    <main className="h-full p-6">
      <h1 className="sr-only">Media of the editor</h1>
      {isOpen && (
        <div className="h-140 w-90 resize overflow-clip rounded-xl border">
          <OpenProjectContext value={PROJECT}>
            <MediaPanel />
          </OpenProjectContext>
        </div>
      )}
    </main>
  )
}
