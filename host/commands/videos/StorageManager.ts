import { randomUUID } from 'node:crypto'
import { join } from 'node:path'
import { Context, Effect, Layer } from 'effect'
import type {
  ClipItem,
  ClipSet,
  MadeVideos,
  MediaPools,
  PoolItem,
  WorkflowState,
} from '../../../common/videos'
import { enqueueWrite, readFileGraceful } from '../../lib/atomicFile'
import { loadDraft, saveDraft } from '../../lib/drafts'
import { makeFolder } from '../../lib/files'
import { tryIo } from '../../lib/tryIo'
import { ProjectRegistry } from '../../services/ProjectRegistry'

const poolsFile = (storageDir: string) => join(storageDir, 'media-pool.json')
const workflowFile = (storageDir: string) => join(storageDir, 'workflow.json')
const madeVideosFile = (storageDir: string) => join(storageDir, 'made-videos.json')

const defaultWorkflowState = (): WorkflowState => ({
  id: randomUUID(),
  stage: 'idle',
  timestamp: 0,
  tolerance: 2,
  totalRequestedCount: 0,
  completedCount: 0,
})

/** The file to cut with, for an item that is ready. */
const extractNormalized = (item: PoolItem) =>
  item.normalizeStatus === 'done' ? item.normalizedPath : null

/** Counts on the items that still wait to be normalised. */
const extractEstimatable = (item: PoolItem) =>
  item.normalizeStatus === 'error' ? null : (item.normalizedPath ?? item.originalPath)

async function readClipSet(
  storageDir: string,
  usablePath: (item: PoolItem) => string | null | undefined,
): Promise<ClipSet> {
  const pools: Partial<MediaPools> = JSON.parse(
    (await readFileGraceful(poolsFile(storageDir))) ?? '{}',
  )
  const clips = (items: PoolItem[] | undefined): ClipItem[] =>
    (items ?? []).flatMap((item) => {
      const { id, originalPath, firstPath, fileName, duration, isSelected } = item
      const normalizedPath = usablePath(item)
      if (!isSelected || duration == null || normalizedPath == null) return []
      return [{ id, originalPath, firstPath, fileName, duration, normalizedPath }]
    })
  return {
    vOpen: clips(pools.vOpen),
    vBody: clips(pools.vBody),
    vEnd: clips(pools.vEnd),
    aOpen: clips(pools.aOpen),
    aBody: clips(pools.aBody),
    aEnd: clips(pools.aEnd),
  }
}

/** Parsed, or null for a missing file and for one that is not JSON. */
async function readJson(file: string) {
  const text = await readFileGraceful(file)
  try {
    return text === null ? null : JSON.parse(text)
  } catch {
    return null
  }
}

/** Reading takes the same way as saving, so that it never overtakes a save asked for before. */
const makeStorageManager = Effect.fnUntraced(function* (appDataDir: string) {
  const { inProject, saveInProject } = yield* ProjectRegistry

  const savePools = (storageDir: string, pools: MediaPools) =>
    saveInProject(storageDir, () => saveDraft(storageDir, 'pools', JSON.stringify(pools)))
  const saveWorkflowState = (storageDir: string, state: WorkflowState) =>
    saveInProject(storageDir, () => enqueueWrite(workflowFile(storageDir), JSON.stringify(state)))

  return {
    initStorage: tryIo(async () => {
      const dir = join(appDataDir, 'storage')
      await makeFolder(dir)
      return dir
    }),
    savePools,
    /** Null when there are none. */
    loadPools: (storageDir: string) =>
      inProject(
        storageDir,
        async (): Promise<MediaPools | null> =>
          JSON.parse((await loadDraft(storageDir, 'pools')) ?? 'null'),
      ),
    saveWorkflowState,
    loadWorkflowState: (storageDir: string) =>
      inProject(
        storageDir,
        async (): Promise<WorkflowState> =>
          (await readJson(workflowFile(storageDir))) ?? defaultWorkflowState(),
      ),
    clearWorkflowState: (storageDir: string) =>
      Effect.suspend(() => saveWorkflowState(storageDir, defaultWorkflowState())),
    /** None where they can't be read: videos can be made all the same. */
    loadMadeVideos: (storageDir: string) =>
      inProject(
        storageDir,
        async (): Promise<MadeVideos> => ({ ...(await readJson(madeVideosFile(storageDir))) }),
      ).pipe(Effect.orElseSucceed((): MadeVideos => ({}))),
    saveMadeVideos: (storageDir: string, made: MadeVideos) =>
      saveInProject(storageDir, () =>
        enqueueWrite(madeVideosFile(storageDir), JSON.stringify(made)),
      ),
    getNormalizedItems: (storageDir: string) =>
      inProject(storageDir, () => readClipSet(storageDir, extractNormalized)),
    getEstimatableItems: (storageDir: string) =>
      inProject(storageDir, () => readClipSet(storageDir, extractEstimatable)),
  }
})

/** A project's pools, the record of its last batch and which videos it has made: each a file there. */
export class StorageManager extends Context.Service<
  StorageManager,
  Effect.Success<ReturnType<typeof makeStorageManager>>
>()('desktop/StorageManager') {
  static layer = (appDataDir: string) =>
    Layer.effect(StorageManager, makeStorageManager(appDataDir))
}
