/*
 * Lists the project's scene clips, grouped by the folder they lie in. The files come from
 * `useSceneClipOutputs`, and `OutputList` does the showing with the texts and the grouping that it
 * gets here. With `onCreate` the list also offers to cut new scenes; without it, as below the
 * steps of the page, that offer is left out.
 */
import { Scissors } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { EDITED_VIDEOS_DIR, type ProjectFile } from '../../../../common/projects'
import { joinHostPath } from '../../../client/ipcClient'
import { baseName, folderOf } from '../../../kit/format'
import { useOpenProject } from '../../../project/activeProject'
import type { OutputGroup } from '../../../project/outputs/OutputFilesTable'
import { OutputList } from '../../../project/outputs/OutputList'
import { useSceneDetectorStore } from '../work/sceneWork'
import { useSceneClipOutputs } from '../workflow/useSceneClipOutputs'

/** All clips of the project, by the videos that they were cut from. */
export function SceneClipResults({ onCreate }: { onCreate?(): void }) {
  const { t } = useTranslation()
  const { dir } = useOpenProject()
  const { run } = useSceneDetectorStore().state
  // The last argument tells the hook whether an export is going on.
  const clips = useSceneClipOutputs(dir, 0, run !== null)
  // `groupsOf` keeps the order in which folders first appear: clips in A, B, A give group A with
  // two files, then B with one. Folders are compared by their full path, so two with the same last
  // name stay separate groups.
  return (
    <OutputList
      title={t('sceneDetector.resultsTitle', { count: clips.length })}
      folder={joinHostPath(dir, EDITED_VIDEOS_DIR)}
      files={clips}
      label={t('sceneDetector.colClip')}
      groupsOf={groupsOf}
      create={onCreate && { label: t('sceneDetector.splitAction'), icon: Scissors, onCreate }}
      empty={{
        title: t('sceneDetector.resultsEmptyTitle'),
        description: t('sceneDetector.resultsEmptyDesc'),
      }}
      question={{
        title: t('sceneDetector.deleteConfirmTitle'),
        description: t('sceneDetector.deleteConfirmMessage'),
      }}
    />
  )
}

/** Clips of one video lie in one folder, which bears its name. */
const groupsOf = (clips: ProjectFile[]): OutputGroup[] =>
  [...new Set(clips.map(({ path }) => folderOf(path)))].map((folder) => ({
    name: baseName(folder),
    files: clips.filter(({ path }) => folderOf(path) === folder),
  }))
