import { toast } from 'sonner'
import { isSameVersion } from '../../../../common/files'
import { isWithin } from '../../../../common/projects'
import { invokeFsExists } from '../../../client/ipcClient'
import { inBackground } from '../../../client/logging'
import { i18n } from '../../../i18n/i18n'
import { withChanges } from '../../../kit/changes'
import { versionOf } from '../../../project/fileVersion'
import { hearDeleted, hearMade } from '../../../project/madeFiles'
import { assetUsage } from '../document/assetClips'
import { type EditorAsset, libraryOf } from '../document/editorDocument'
import { measureFile } from '../work/mediaFiles'
import { changeAssets, type DocumentAtom, findKept, noteImports } from '../work/projectMedia'

/**
 * Other tools may make a file anew that the video uses, or delete it. The video keeps it as it was, where the disk can
 * hold on to it. Until the returned function is called, the user is told so at once, while they know what they have
 * just done.
 */
export function followTools(projectDir: string, document: DocumentAtom): () => void {
  const change = (id: string, found: Partial<EditorAsset>) =>
    changeAssets(document, (asset) => (asset.id === id ? withChanges(asset, found) : asset))

  async function look(made: string[]) {
    // Its drive may be unplugged, and then nobody has deleted anything.
    if (!(await invokeFsExists(projectDir).catch(() => false))) return
    const usage = assetUsage(document.get())
    const files = await Promise.all(
      libraryOf(document.get())
        .filter(({ filePath, fault }) => filePath && !fault && isWithin(projectDir, filePath))
        .map(async (file) => {
          const path = file.filePath ?? ''
          const kept = usage.has(file.id) ? await findKept(projectDir, file) : null
          return {
            ...file,
            path,
            kept,
            isThere: await invokeFsExists(path).catch(() => true),
            isRemade: made.includes(path) && !(kept && (await isSameFile(path, kept))),
          }
        }),
    )
    const used = files.filter(({ id }) => usage.has(id))
    tell(
      'toolDeleted',
      used.filter(({ isThere, kept }) => !isThere && !kept),
    )
    const remade = used.filter(({ isRemade }) => isRemade)
    tell(
      'toolKept',
      remade.filter(({ kept }) => kept),
    )
    tell(
      'toolRemade',
      remade.filter(({ kept }) => !kept),
    )
    for (const file of files.filter(({ isRemade }) => isRemade)) {
      const { id, kind, path, kept } = file
      if (kept) {
        change(id, { filePath: kept })
        continue
      }
      await noteImports(projectDir, [file])
      change(id, await measureFile(kind, path))
    }
  }
  inBackground(holdOthers(projectDir, document))
  const ends = [
    hearMade((paths) => inBackground(look(paths))),
    hearDeleted(() => inBackground(look([]))),
  ]
  return () => {
    for (const end of ends) end()
  }
}

/** Tools tell of their files when all are made, and the user may have added the first ones before that. */
const isSameFile = (path: string, kept: string) =>
  Promise.all([versionOf(path), versionOf(kept)]).then(
    ([latest, earlier]) => isSameVersion(latest, earlier),
    () => false,
  )

/**
 * A version of the application that held on to nothing has brought them in or made them anew, here or on another
 * computer.
 */
async function holdOthers(projectDir: string, document: DocumentAtom) {
  const files = await Promise.all(
    libraryOf(document.get()).map(async (file) => {
      const path = file.filePath ?? ''
      if (!isWithin(projectDir, path) || !(await invokeFsExists(path).catch(() => false))) return []
      const kept = await findKept(projectDir, file)
      return kept && (await isSameFile(path, kept)) ? [] : file
    }),
  )
  await noteImports(projectDir, files.flat())
}

/** The user is just adding the new versions. */
export const hideKept = () => void toast.dismiss('editor-toolKept')

const MOST_NAMES = 3

function tell(change: 'toolRemade' | 'toolKept' | 'toolDeleted', files: { name: string }[]) {
  if (files.length === 0) return
  const { t } = i18n
  const names = files.slice(0, MOST_NAMES).map(({ name }) => name)
  const more = files.length - names.length
  if (more > 0) names.push(t('addedFiles.more', { count: more }))
  toast.warning(t(`videoEditor.media.${change}`), {
    id: `editor-${change}`,
    description: names.join(', '),
    duration: 20_000,
  })
}
