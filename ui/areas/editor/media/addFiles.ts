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

type Add = (projectDir: string, paths: string[]) => Promise<void>

/** Until files are added, a double click or a save that is tried again must not add them once more. */
function once(add: Add): Add {
  const running = new Map<string, Promise<void>>()
  return (projectDir, paths) => {
    const key = [projectDir, ...paths].join('\n')
    const adding = running.get(key) ?? add(projectDir, paths).finally(() => running.delete(key))
    running.set(key, adding)
    return adding
  }
}

/** Adds what the tools of the project have made to its library, each file once, and shows it there. */
export const addMadeFiles = once(async (projectDir, paths) => {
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
})

/** For files that took long to arrive: their project may be closed by now, or open once more. */
export const addImports = once(async function add(projectDir, paths) {
  const open = workIn(projectDir, editorWork)
  const work = open ?? (await editorWork.start({ id: '', dir: projectDir }))
  const known = libraryOf(work.document.get()).map(({ filePath }) => filePath)
  const ids = await work.actions.importFiles(paths.filter((path) => !known.includes(path)))
  if (open) arrivals.set(ids)
  else work.stop()
  // Opened or closed meanwhile, it doesn't have them all.
  if (workIn(projectDir, editorWork) !== open) await add(projectDir, paths)
})
