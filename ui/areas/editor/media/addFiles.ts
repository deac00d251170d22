import { createAtom } from '@xstate/store-react'
import { toast } from 'sonner'
import { i18n } from '../../../i18n/i18n'
import { workIn } from '../../../project/work'
import { libraryOf } from '../document/editorDocument'
import { activePanel, changeMediaView } from '../work/editorView'
import { editorWork } from '../work/editorWork'
import { hideKept } from './toolChanges'

/** The files that the library is to bring into sight, by their ids. */
export const arrivals = createAtom<readonly string[]>([])

/** Adds what the tools of the project have made to its library, each file once, and shows it there. */
export async function addMadeFiles(projectDir: string, paths: string[]): Promise<void> {
  const work = workIn(projectDir, editorWork)
  if (!work) return
  const { document, actions } = work
  const known = () => libraryOf(document.get())
  const isKnown = (path: string) => known().some(({ filePath }) => filePath === path)
  hideKept()
  activePanel.set('media')
  changeMediaView({ query: '', closed: [] })
  const added = paths.filter((path) => !isKnown(path))
  if (added.length === 0) toast.info(i18n.t('videoEditor.media.allThere'))
  await actions.importFiles(added)
  arrivals.set(known().flatMap(({ id, filePath }) => (paths.includes(filePath ?? '') ? id : [])))
}

/** For files that took long to arrive: their project may be closed by now, or open once more. */
export async function addImports(projectDir: string, paths: string[]): Promise<void> {
  const open = workIn(projectDir, editorWork)
  const work = open ?? (await editorWork.start({ id: '', dir: projectDir }))
  const ids = await work.actions.importFiles(paths)
  if (open) arrivals.set(ids)
  else work.stop()
}
