/*
 * Runs an export from the import of a film to the host's answer, with the user leaving the screen
 * in between. The host is faked and its answer to editor_export is held back, so the test decides
 * when the export ends. The editor's work is started outside of the rendered screen, which is why
 * the export can go on once the button is gone. What counts at the end is exportNews, which must
 * hold the project and the path.
 */
import { useReducer } from 'react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { answers, hostState } from '../../../gallery/fakeHost'
import { sampleFilm } from '../../../gallery/sampleData'
import { OpenProjectContext } from '../../../project/activeProject'
import { keepWorking, startWork, workIn } from '../../../project/work'
import { press } from '../../../testing/press'
import { render } from '../../../testing/render'
import { addAssetClip } from '../document/assetClips'
import { type EditorWork, editorWork } from '../work/editorWork'
import { ExportButton } from './ExportButton'
import { exportNews } from './outcomeToast'

const project = { id: 'p1', dir: '/shop' }
const path = '/shop/editor-videos/a.mp4'

/** A message leads away from the editor, also over a dialog. */
function Screen() {
  // The reducer ignores what it is given and yields false, so the first press takes the button
  // away for good.
  const [isEditor, leave] = useReducer(() => false, true)
  return (
    <OpenProjectContext value={project}>
      {isEditor && <ExportButton />}
      <button type="button" onClick={leave}>
        Xem
      </button>
    </OpenProjectContext>
  )
}

test('whoever is led away from an export that runs is told of its end', async () => {
  hostState.files.set('/shop/film.mp4', { url: '', size: 1 })
  answers.probe_media = ({ filePath }) => sampleFilm(filePath, 12)
  answers['editor:note_imports'] = () => undefined
  answers['editor:keep_media'] = ({ path }) => path
  vi.spyOn(api.dialog, 'save').mockResolvedValue(path)
  let finish: (() => void) | undefined
  answers.editor_export = ({ taskId: task_id }) =>
    new Promise((resolve) => {
      // Handed out rather than called, so that the export is still running when the screen is
      // left.
      finish = () => resolve({ task_id, output_path: path, success: true, error: null })
    })
  onTestFinished(keepWorking(await startWork([editorWork], project), () => {}))
  const { actions } = workIn(project.dir, editorWork) as EditorWork
  const [film = ''] = await actions.importFiles(['/shop/film.mp4'])
  actions.edit(addAssetClip, film)

  await render(<Screen />)
  await press('Xuất video')
  await press('MP4 - videoDọc 1080×1920, đăng TikTok / Reels / Shorts đều được')
  // Defined as soon as the host has been asked. Without this wait, the user might leave before
  // there is an export to be led away from.
  await expect.poll(() => finish).toBeDefined()
  await press('Xem')
  finish?.()
  await expect.poll(exportNews.get).toEqual({ project, path })
})
