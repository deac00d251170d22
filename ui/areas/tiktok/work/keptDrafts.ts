import { toast } from 'sonner'
import { isFailure } from '../../../../common/errors'
import type { StoredDraft } from '../../../../common/projects'
import { invokeDraftLook, invokeDraftSave } from '../../../client/ipcClient'
import { i18n } from '../../../i18n/i18n'
import { saveInBackground, unsavedText } from '../../../project/backgroundSaves'
import {
  loadProjectDraft,
  loadStoredDraft,
  loadTheirDraft,
  UnreadableDraft,
} from '../../../project/projectDraft'
import type { OpenProject } from '../../../project/work'
import { asIn, type ComposeDraftFile, composeDraftFile, type Drafts } from './composeDraft'
import { joinedDrafts, takenThere, type Versions } from './joinDrafts'
import { readStarted } from './startedVideos'
import { makeTikTokStore, type TikTokStore } from './tiktokStore'

export const COMPOSE = 'tiktok-compose'

/** Long after the last computer has learnt that a video was removed. */
const REMOVED_MS = 30 * 24 * 3600_000

export async function loadStore(project: OpenProject): Promise<TikTokStore> {
  const isSaved = unsavedText(project.dir, COMPOSE) === null
  const kept = await loadProjectDraft(project.dir, COMPOSE, composeDraftFile)
  const file = kept ? asIn(project.dir, kept) : { drafts: {}, selectedTab: null }
  const store = makeTikTokStore(project, file)
  if (isSaved) store.storedDrafts.set(store.drafts.get())
  else save(store) // in place of the work that has ended
  return store
}

/** Saves what the user changes, until the returned function is called. */
export function keepDrafts(store: TikTokStore): () => void {
  const { drafts, learntDrafts, selectedTab } = store
  const following = [
    drafts.subscribe((latest) => {
      if (latest !== learntDrafts.get()) save(store)
    }),
    selectedTab.subscribe(() => save(store)),
  ]
  return () => {
    for (const { unsubscribe } of following) unsubscribe()
  }
}

function save(store: TikTokStore) {
  const { project, drafts, storedDrafts, selectedTab, removed } = store
  const oldest = Date.now() - REMOVED_MS
  const latest = {
    version: 3 as const,
    drafts: drafts.get(),
    selectedTab: selectedTab.get(),
    removed: Object.fromEntries(Object.entries(removed.get()).filter(([, at]) => at > oldest)),
    dir: project.dir,
  }
  saveInBackground({
    projectDir: project.dir,
    name: COMPOSE,
    text: JSON.stringify(latest satisfies StoredDraft<typeof COMPOSE>),
    async store(dir, text) {
      try {
        await invokeDraftSave(dir, COMPOSE, text)
        storedDrafts.set(latest.drafts)
      } catch (error) {
        if (!isFailure(error, 'ChangedElsewhereError')) throw error
        await takeIn(store, dir).catch(() => {
          throw error
        })
        save(store) // also where the project was closed meanwhile
      }
    },
  })
}

/** Another computer has changed the drafts since, too. */
async function takeIn(store: TikTokStore, dir: string) {
  const { drafts, storedDrafts, removed, starts } = store
  await readStarted(store).catch(() => {}) // whoever starts them asks again
  const theirs = await loadTheirDraft(dir, COMPOSE, composeDraftFile)
  if (!theirs) return
  const versions = versionsOf(store, theirs)
  const joined = joinedDrafts(versions, (id) => starts.get().ofId(id) !== undefined)
  storedDrafts.set(versions.theirs.drafts)
  removed.set((own) => ({ ...theirs.removed, ...own }))
  drafts.set(joined)
  const left = new Set(pathsIn(joined))
  const count = pathsIn(versions.ours.drafts).filter((path) => !left.has(path)).length
  if (count === 0) return
  toast.info(i18n.t('tiktok.uploader.takenElsewhere', { count }), { duration: 20_000 })
}

const versionsOf = (store: TikTokStore, theirs: ComposeDraftFile): Versions => ({
  before: store.storedDrafts.get(),
  ours: { drafts: store.drafts.get(), removed: store.removed.get() },
  theirs: asIn(store.project.dir, theirs),
})

const pathsIn = (drafts: Drafts) =>
  Object.values(drafts).flatMap(({ videos }) => videos.map(({ path }) => path))

/**
 * The videos that another computer has taken out of the drafts since. Some versions leave no other trace of a post.
 * Where it can't be read, the save that follows asks the user.
 */
export async function readTaken(store: TikTokStore): Promise<ReadonlySet<string>> {
  const look = loadStoredDraft(store.project.dir, COMPOSE, composeDraftFile, invokeDraftLook)
  const theirs = await look.catch((error) => {
    if (error instanceof UnreadableDraft) return null
    throw error
  })
  return new Set(theirs ? takenThere(versionsOf(store, theirs)) : [])
}
