import { ProjectManager } from './commands/projects/ProjectManager'
import { StorageManager } from './commands/videos/StorageManager'
import { loadDraft, saveDraft } from './lib/drafts'
import { makeRuntime } from './runtime'

// Saves all that the store keeps of every project, over and over, until it is killed.
const appDataDir = process.argv[2] ?? ''
const runtime = makeRuntime({ appDataDir, resourcesDir: '', downloadDir: '', assetsDir: '' })
const projects = await runtime.runPromise(ProjectManager.use((store) => store.listProjects))

const poolItem = {
  id: 'clip',
  originalPath: '/clips/one.mp4',
  fileName: 'one.mp4',
  previewUrl: 'media:///clips/one.mp4',
  isSelected: true,
  normalizeStatus: 'pending' as const,
}

for (const { dir = '' } of projects) {
  await runtime.runPromise(StorageManager.use((store) => store.loadPools(dir)))
  await loadDraft(dir, 'scene')
}

for (let round = 0; ; round++) {
  // Longer and shorter in turn, so that a write over the old text would show.
  const vBody = Array(round % 2 ? 500 : 1000).fill(poolItem)
  const pools = { vOpen: [], vBody, vEnd: [], aOpen: [], aBody: [], aEnd: [] }
  const writes = projects.flatMap(({ id, dir = '' }) => [
    runtime.runPromise(ProjectManager.use((store) => store.updateProjectTimestamp(id))),
    runtime.runPromise(StorageManager.use((store) => store.savePools(dir, pools))),
    runtime.runPromise(StorageManager.use((store) => store.clearWorkflowState(dir))),
    saveDraft(dir, 'scene', JSON.stringify(vBody)),
  ])
  await Promise.all(writes)
  if (round === 0) console.log('writing')
}
