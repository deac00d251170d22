import { createAtom } from '@xstate/store-react'
import { isFailure } from '../../../../common/errors'
import { type StoredDraft, VOICES_DIR } from '../../../../common/projects'
import {
  invokeDraftSave,
  invokeFsExists,
  invokeFsReaddir,
  joinHostPath,
} from '../../../client/ipcClient'
import { baseName } from '../../../kit/format'
import { createMemoCache } from '../../../kit/memoCache'
import { isSaved, saveInBackground } from '../../../project/backgroundSaves'
import { loadProjectSettings, loadTheirDraft } from '../../../project/projectDraft'
import { storedFile } from '../../../project/storedFiles'
import type { OpenProject } from '../../../project/work'
import { storedRecording } from './recording/ownFiles'
import { isVoiceFile, type VoiceJob } from './voiceJob'
import { joined, storedInBrowser, type VoiceList, voiceList } from './voiceList'

const DRAFT = 'voices'
/** Of earlier versions, which go on with it on a computer that isn't updated. It stays as they left it. */
const EARLIER_DRAFT = 'voice-jobs'

function makeKeptVoices() {
  const list = createAtom<VoiceList>({ jobs: [], deleted: [] })
  const missing = createAtom(new Set<string>())
  return {
    list,
    /** The ids of voices whose files are away. They are not shown until these are back. */
    missing,
    shown: createAtom(() => list.get().jobs.filter(({ id }) => !missing.get().has(id))),
    /** Where the project is. */
    dir: null as string | null,
  }
}

/** By their projects, also of those that were closed since: a voice may still be on its way. */
const ofProjects = createMemoCache((_projectId: string) => makeKeptVoices())
export const { read: keptVoices } = ofProjects

export const allKeptJobs = (): VoiceJob[] => ofProjects.all().flatMap(({ list }) => list.get().jobs)

export async function loadKeptVoices({ id, dir }: OpenProject): Promise<void> {
  const kept = keptVoices(id)
  const [saved, earlier] = await Promise.all([
    loadProjectSettings(dir, DRAFT, voiceList),
    loadProjectSettings(dir, EARLIER_DRAFT, voiceList),
  ])
  const inBrowser = storedInBrowser(id)
  const known = joined(kept.list.get(), withRecordingsIn(dir, joined(saved, earlier)))
  // A sound is deleted when its file is: earlier versions also noted those whose folder was away.
  const unfinished = known.jobs.filter((job) => !isVoiceFile(job)).map((job) => job.id)
  const deleted = inBrowser.deleted.filter((voice) => unfinished.includes(voice))
  kept.dir = dir
  kept.list.set(withFilesIn(dir, joined(known, { ...inBrowser, deleted })))
  const savedIds = new Set([...saved.jobs.map((job) => job.id), ...saved.deleted])
  if (kept.list.get().jobs.some((job) => !savedIds.has(job.id))) save(id, dir)
}

/** The same folder may have another path on another computer. */
const withFilesIn = (dir: string, { jobs, deleted }: VoiceList): VoiceList => ({
  jobs: jobs.map(({ localPath, ...job }) =>
    localPath ? { ...job, localPath: storedFile(joinHostPath(dir, VOICES_DIR), localPath) } : job,
  ),
  deleted,
})

/** Of those that the user has brought in this run, one may lie elsewhere. */
const withRecordingsIn = (dir: string, { jobs, deleted }: VoiceList): VoiceList => ({
  jobs: jobs.map((job) => ({ ...job, recording: storedRecording(dir, job.recording) })),
  deleted,
})

/** The user may have renamed or removed a file, and put it back since. */
export async function hideMissingVoices({ id, dir }: OpenProject): Promise<void> {
  const { list, missing } = keptVoices(id)
  const files = list.get().jobs.filter(isVoiceFile)
  if (files.length === 0) return
  const present = new Set(await invokeFsReaddir(joinHostPath(dir, VOICES_DIR)))
  // The whole project may be away, with its drive.
  if (present.size === 0 && !(await invokeFsExists(dir))) return
  missing.set(
    new Set(files.filter((file) => !present.has(baseName(file.localPath))).map(({ id }) => id)),
  )
}

/** Whether the disk has the latest list. */
export const areVoicesSaved = (projectDir: string): Promise<boolean> => isSaved(projectDir, DRAFT)

/** What can't be asked of the service again is on the disk soon. */
export function changeKeptVoices(projectId: string, change: Partial<VoiceList>): void {
  const { list, dir } = keptVoices(projectId)
  const before = list.get()
  const latest = { ...before, ...change }
  list.set(latest)
  if (dir !== null && signOf(latest) !== signOf(before)) save(projectId, dir)
}

/** The same as long as nothing has happened to any voice. */
const signOf = ({ jobs }: VoiceList) => jobs.map(({ id, updatedAt }) => id + updatedAt).join()

const save = (projectId: string, projectDir: string) =>
  saveInBackground({
    projectDir,
    name: DRAFT,
    text: textOf(projectId),
    store: (dir, text) =>
      invokeDraftSave(dir, DRAFT, text).catch(async (error) => {
        if (!isFailure(error, 'ChangedElsewhereError')) throw error
        // Another computer has had voices made as well, and all of them are paid for.
        const theirs = await loadTheirDraft(dir, DRAFT, voiceList).catch(() => {
          throw error
        })
        const { list } = keptVoices(projectId)
        if (theirs) list.set(withFilesIn(dir, joined(list.get(), withRecordingsIn(dir, theirs))))
        await invokeDraftSave(dir, DRAFT, textOf(projectId))
      }),
  })

const textOf = (projectId: string) =>
  JSON.stringify(keptVoices(projectId).list.get() satisfies StoredDraft<typeof DRAFT>)
