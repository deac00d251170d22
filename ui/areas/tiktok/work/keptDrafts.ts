import { toast } from 'sonner'
import { isFailure } from '../../../../common/errors'
import type { StoredDraft } from '../../../../common/projects'
import { invokeDraftLook, invokeDraftSave } from '../../../client/ipcClient'
import { i18n } from '../../../i18n/i18n'
import { saveInBackground } from '../../../project/backgroundSaves'
import { loadProjectDraft, loadStoredDraft, UnreadableDraft } from '../../../project/projectDraft'
import type { OpenProject } from '../../../project/work'
import { composeDraftFile } from './composeDraft'
import { joinedDrafts, takenThere } from './joinDrafts'
import { makeTikTokStore, type TikTokStore } from './tiktokStore'

export const COMPOSE = 'tiktok-compose'

export async function loadStore(project: OpenProject): Promise<TikTokStore> {
  const stored = await loadProjectDraft(project.dir, COMPOSE, composeDraftFile)
  return makeTikTokStore(project, stored ?? { drafts: {}, selectedTab: null })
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
  const { project, drafts, storedDrafts, selectedTab } = store
  const textOf = () => {
    const latest = { version: 3 as const, drafts: drafts.get(), selectedTab: selectedTab.get() }
    return JSON.stringify(latest satisfies StoredDraft<typeof COMPOSE>)
  }
  const write = async (dir: string, text: string) => {
    await invokeDraftSave(dir, COMPOSE, text)
    storedDrafts.set(JSON.parse(text).drafts)
  }
  saveInBackground({
    projectDir: project.dir,
    name: COMPOSE,
    text: textOf(),
    store: (dir, text) =>
      write(dir, text).catch(async (error) => {
        if (!isFailure(error, 'ChangedElsewhereError')) throw error
        await takeIn(store, dir).catch(() => {
          throw error
        })
        await write(dir, textOf())
      }),
  })
}

/** Another computer has changed the drafts since, too. */
async function takeIn({ drafts, storedDrafts }: TikTokStore, dir: string) {
  const { drafts: theirs } = (await loadStoredDraft(dir, COMPOSE, composeDraftFile)) ?? {}
  if (!theirs) return
  const versions = { before: storedDrafts.get(), ours: drafts.get(), theirs }
  const { length: count } = takenThere(versions)
  storedDrafts.set(theirs)
  drafts.set(joinedDrafts(versions))
  if (count > 0) toast.info(i18n.t('tiktok.uploader.takenElsewhere', { count }))
}

/** The videos that another computer has taken out of the drafts since. Earlier versions leave no other trace of a post. */
export async function readTaken(store: TikTokStore): Promise<ReadonlySet<string>> {
  const { project, drafts, storedDrafts } = store
  const look = loadStoredDraft(project.dir, COMPOSE, composeDraftFile, invokeDraftLook)
  const stored = await look.catch((error) => {
    if (error instanceof UnreadableDraft) save(store) // which asks the user what is to hold
    throw error
  })
  if (!stored) return new Set()
  const versions = { before: storedDrafts.get(), ours: drafts.get(), theirs: stored.drafts }
  return new Set(takenThere(versions))
}
