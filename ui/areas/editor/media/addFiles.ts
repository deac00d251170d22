import { createAtom } from '@xstate/store-react'
import { toast } from 'sonner'
import { shortenName } from '../../../../common/fileNames'
import { i18n } from '../../../i18n/i18n'
import { baseName } from '../../../kit/format'
import { type OpenProject, workIn } from '../../../project/work'
import { voiceWords } from '../../voice/voiceWords'
import { libraryOf } from '../document/editorDocument'
import { activePanel, changeMediaView } from '../work/editorView'
import { editorWork } from '../work/editorWork'

/** The files that the library is to bring into sight, by their ids. */
export const arrivals = createAtom<readonly string[]>([])

/** Adds what the tools of the project have made to its library, each file once, and shows it there. */
export async function addMadeFiles({ id, dir }: OpenProject, paths: string[]): Promise<void> {
  const work = workIn(dir, editorWork)
  if (!work) return
  const { document, actions } = work
  const known = () => libraryOf(document.get())
  const isKnown = (path: string) => known().some(({ filePath }) => filePath === path)
  activePanel.set('media')
  changeMediaView({ query: '', closed: [] })
  const added = paths.filter((path) => !isKnown(path))
  if (added.length === 0) toast.info(i18n.t('videoEditor.media.allThere'))
  await actions.importFiles(added, namesOfVoices(id, added))
  arrivals.set(known().flatMap(({ id, filePath }) => (paths.includes(filePath ?? '') ? id : [])))
}

const LONGEST_NAME_BYTES = 100

/** A voice is known by what it says. */
function namesOfVoices(projectId: string, paths: string[]): ReadonlyMap<string, string> {
  const words = voiceWords(projectId)
  const nameOf = (path: string) => (words.get(baseName(path)) ?? '').replace(/\s+/g, ' ').trim()
  const named = paths.filter((path) => nameOf(path) !== '')
  return new Map(named.map((path) => [path, shortenName(nameOf(path), LONGEST_NAME_BYTES)]))
}

/** For files that took long to arrive: their project may be closed by now, or open once more. */
export async function addImports(projectDir: string, paths: string[]): Promise<void> {
  const open = workIn(projectDir, editorWork)
  const work = open ?? (await editorWork.start({ id: '', dir: projectDir }))
  const ids = await work.actions.importFiles(paths)
  if (open) arrivals.set(ids)
  else work.stop()
}
