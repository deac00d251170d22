import { useOpenProject } from '../../../project/activeProject'
import { TutorialButton } from '../../../project/tutorial/Tutorial'
import { TopbarPortal } from '../../../kit/layout/TopbarPortal'
import { OpenFolderButton } from '../../../media/OpenFolderButton'
import { videosDir } from '../batchSteps'
import { VideoWorkflowCanvas } from './VideoWorkflowCanvas'
import { VideoWorkflowContext } from './videoWorkflow'

/** Many new videos out of the user's clips: from the pools on the left to the results on the right. */
export function VideoWorkflowPage() {
  const project = useOpenProject()
  if (!project) return null
  return (
    <VideoWorkflowContext value={project}>
      <TopbarPortal>
        <TutorialButton workflow="video-workflow" />
        <OpenFolderButton path={videosDir(project.dir)} />
      </TopbarPortal>
      <VideoWorkflowCanvas />
    </VideoWorkflowContext>
  )
}
