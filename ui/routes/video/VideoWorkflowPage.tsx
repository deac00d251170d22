/*
 * Provides the open project to the workflow canvas through a context, and adds a tutorial button
 * and a folder button to the top bar.
 */
import { FolderOpen } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { useOpenProject } from '../../app/activeProject'
import { invokeShellOpenFolder } from '../../app/client/ipcClient'
import { TutorialButton } from '../../help/Tutorial'
import { Button } from '../../kit/controls/Button'
import { TopbarPortal } from '../../kit/layout/TopbarPortal'
import { videosDir } from '../../video/batchSteps'
import { VideoWorkflowCanvas } from './VideoWorkflowCanvas'
import { VideoWorkflowContext } from './videoWorkflow'

/** Many new videos out of the user's clips: from the pools on the left to the results on the right. */
export function VideoWorkflowPage() {
  const { t } = useTranslation()
  const project = useOpenProject()
  // With no project open, nothing is drawn. The return stands below both hooks, so their order is
  // the same in each render, and it guarantees a project for the context and for `project.dir`
  // below.
  if (!project) return null
  return (
    <VideoWorkflowContext value={project}>
      <TopbarPortal>
        <TutorialButton workflow="video-workflow" />
        <Button
          variant="outline"
          size="sm"
          onClick={() => invokeShellOpenFolder(videosDir(project.dir))}
        >
          <FolderOpen />
          {t('output.openFolder')}
        </Button>
      </TopbarPortal>
      <VideoWorkflowCanvas />
    </VideoWorkflowContext>
  )
}
