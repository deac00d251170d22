import { TITLE_CARD_DIR } from '../../../../common/projects'
import { joinHostPath } from '../../../client/ipcClient'
import { TopbarPortal } from '../../../kit/layout/TopbarPortal'
import { OpenFolderButton } from '../../../media/OpenFolderButton'
import { useOpenProject } from '../../../project/activeProject'
import { TutorialButton } from '../../../project/tutorial/Tutorial'
import { TitleWorkflowCanvas } from './TitleWorkflowCanvas'

/** One design on many videos, each with its own texts. */
export const TitleWorkflowPage = () => (
  <>
    <TopbarPortal>
      <TutorialButton workflow="title-workflow" />
      <OpenFolderButton path={joinHostPath(useOpenProject().dir, TITLE_CARD_DIR)} />
    </TopbarPortal>
    <TitleWorkflowCanvas />
  </>
)
