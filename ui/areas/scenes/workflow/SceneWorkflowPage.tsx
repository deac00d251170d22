import { EDITED_VIDEOS_DIR } from '../../../../common/projects'
import { joinHostPath } from '../../../client/ipcClient'
import { TopbarPortal } from '../../../kit/layout/TopbarPortal'
import { OpenFolderButton } from '../../../media/OpenFolderButton'
import { useOpenProject } from '../../../project/activeProject'
import { TutorialButton } from '../../../project/tutorial/Tutorial'
import { SceneWorkflowCanvas } from './SceneWorkflowCanvas'

/** Many videos cut, cropped and sped up at once. */
export const SceneWorkflowPage = () => (
  <>
    <TopbarPortal>
      <TutorialButton workflow="scene-workflow" />
      <OpenFolderButton path={joinHostPath(useOpenProject().dir, EDITED_VIDEOS_DIR)} />
    </TopbarPortal>
    <SceneWorkflowCanvas />
  </>
)
