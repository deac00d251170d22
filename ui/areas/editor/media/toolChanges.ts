import type { Atom } from '@xstate/store-react'
import { toast } from 'sonner'
import { isWithin } from '../../../../common/projects'
import { invokeFsExists } from '../../../client/ipcClient'
import { inBackground } from '../../../client/logging'
import { i18n } from '../../../i18n/i18n'
import { changeEach, withChanges } from '../../../kit/changes'
import { hearDeleted, hearMade } from '../../../project/madeFiles'
import { assetUsage } from '../document/assetClips'
import { type EditorAsset, type EditorDocument, libraryOf } from '../document/editorDocument'
import { measureFile } from '../work/mediaFiles'

/**
 * Other tools may make a file anew that the video uses, or delete it. Until the returned function is called, the user
 * is told so at once, while they know what they have just done.
 */
export function followTools(projectDir: string, document: Atom<EditorDocument>): () => void {
  async function look(made: string[]) {
    const usage = assetUsage(document.get())
    const files = libraryOf(document.get()).flatMap(({ filePath: path, ...asset }) =>
      path && !asset.fault && isWithin(projectDir, path) ? { ...asset, path } : [],
    )
    const isThere = await Promise.all(
      files.map(({ path }) => invokeFsExists(path).catch(() => true)),
    )
    const gone = files.filter(({ id }, index) => usage.has(id) && !isThere[index])
    if (gone.length > 0) tell('toolDeleted', gone)

    const remade = files.filter(({ path }) => made.includes(path))
    const changed = remade.filter(({ id }) => usage.has(id))
    if (changed.length > 0) tell('toolRemade', changed)
    for (const { id, kind, path } of remade) {
      const found = await measureFile(kind, path)
      const change = (asset: EditorAsset) =>
        asset.id === id ? withChanges<EditorAsset>(asset, found) : asset
      document.set((all) => withChanges(all, { assets: changeEach(all.assets, change) }))
    }
  }
  const ends = [
    hearMade((paths) => inBackground(look(paths))),
    hearDeleted(() => inBackground(look([]))),
  ]
  return () => {
    for (const end of ends) end()
  }
}

const MOST_NAMES = 3

function tell(change: 'toolRemade' | 'toolDeleted', files: { name: string }[]) {
  const { t } = i18n
  const names = files.slice(0, MOST_NAMES).map(({ name }) => name)
  const more = files.length - names.length
  if (more > 0) names.push(t('addedFiles.more', { count: more }))
  toast.warning(t(`videoEditor.media.${change}`), {
    description: names.join(', '),
    duration: 20_000,
  })
}
