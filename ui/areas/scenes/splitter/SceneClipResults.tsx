/*
 * Lists the clips found in the project's folder of edited videos, page by page, with a button to
 * open that folder and, if the caller passes onCreate, one to make more. The clips are cut into
 * pages first, and only the rows of the present page are then grouped by the folder they lie in.
 * The heading counts the clips of all pages.
 */
import { Scissors } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { EDITED_VIDEOS_DIR, type ProjectFile } from '../../../../common/projects'
import { joinHostPath } from '../../../client/ipcClient'
import { TablePagination } from '../../../kit/content/TablePagination'
import { Button } from '../../../kit/controls/Button'
import { baseName, folderOf } from '../../../kit/format'
import { usePages } from '../../../kit/usePages'
import { OpenFolderButton } from '../../../media/OpenFolderButton'
import { useOpenProject } from '../../../project/activeProject'
import { OutputFilesTable, type OutputGroup } from '../../../project/outputs/OutputFilesTable'
import { useSceneDetectorStore } from '../work/sceneWork'
import { useSceneClipOutputs } from '../workflow/useSceneClipOutputs'

/**
 * Counts clips, not videos or groups.
 */
const PAGE_SIZE = 20

/** All clips of the project, by the videos that they were cut from. */
export function SceneClipResults({ onCreate }: { onCreate?(): void }) {
  const { t } = useTranslation()
  const { dir } = useOpenProject()
  const { run } = useSceneDetectorStore().state
  const clips = useSceneClipOutputs(dir, 0, run !== null)
  // Since grouping comes after paging, a video's group can go on over a page break: 25 clips from
  // one folder show as 20 on the first page and 5 on the second, under the same name both times.
  const { rows, pages } = usePages(clips, PAGE_SIZE)
  return (
    <section className="grid grid-cols-1 gap-3">
      <div className="flex flex-wrap items-center gap-2">
        <h2 className="grow font-heading font-semibold text-lg">
          {t('sceneDetector.resultsTitle', { count: clips.length })}
        </h2>
        <OpenFolderButton path={joinHostPath(dir, EDITED_VIDEOS_DIR)} />
        {onCreate && (
          <Button size="sm" onClick={onCreate}>
            <Scissors />
            {t('sceneDetector.splitAction')}
          </Button>
        )}
      </div>
      <OutputFilesTable
        label={t('sceneDetector.colClip')}
        groups={groupsOf(rows)}
        empty={{
          title: t('sceneDetector.resultsEmptyTitle'),
          description: t('sceneDetector.resultsEmptyDesc'),
        }}
        question={{
          title: t('sceneDetector.deleteConfirmTitle'),
          description: t('sceneDetector.deleteConfirmMessage'),
        }}
      />
      <TablePagination {...pages} />
    </section>
  )
}

/** Clips of one video lie in one folder, which bears its name. */
const groupsOf = (clips: ProjectFile[]): OutputGroup[] =>
  [...new Set(clips.map(({ path }) => folderOf(path)))].map((folder) => ({
    name: baseName(folder),
    files: clips.filter(({ path }) => folderOf(path) === folder),
  }))
