import { Layer, ManagedRuntime } from 'effect'
import type { PoolItem } from '../../common/pools'
import { saveDraft } from './draftFiles'
import { ProjectManager } from './ProjectManager'
import { StorageManager } from './StorageManager'

// Saves everything that the store keeps, over and over, until it is killed.
const [appDataDir = '', projectDir = '', projectId = ''] = process.argv.slice(2)
const runtime = ManagedRuntime.make(
  Layer.merge(ProjectManager.layer(appDataDir), StorageManager.layer(appDataDir)),
)

const item = (index: number): PoolItem => ({
  id: `item-${index}`,
  originalPath: `/clips/${index}.mp4`,
  fileName: `${index}.mp4`,
  previewUrl: `media:///clips/${index}.mp4`,
  isSelected: true,
  normalizeStatus: 'pending',
})

for (let round = 0; ; round++) {
  // Shorter and longer in turn, so that a write on top of the old text would show.
  const vBody = Array.from({ length: round % 2 ? 500 : 1500 }, (_, index) => item(index))
  const pools = { vOpen: [], vBody, vEnd: [], aOpen: [], aBody: [], aEnd: [] }
  await Promise.all([
    runtime.runPromise(ProjectManager.use((store) => store.updateProjectTimestamp(projectId))),
    runtime.runPromise(StorageManager.use((store) => store.savePools(projectDir, pools))),
    runtime.runPromise(StorageManager.use((store) => store.clearWorkflowState(projectDir))),
    saveDraft(projectDir, 'scene', JSON.stringify(vBody)),
  ])
  if (round === 0) console.log('writing')
}
