import { useEffect } from 'react'
import { TopbarPortal } from '../../../kit/layout/TopbarPortal'
import { OpenFolderButton } from '../../../media/OpenFolderButton'
import { useOpenProject } from '../../../project/activeProject'
import { TutorialButton } from '../../../project/tutorial/Tutorial'
import { useWork } from '../../../project/work'
import { videosDir } from '../work/batchSteps'
import { type VideoWork, videoWork } from '../work/videoWork'
import { VideoWorkflowCanvas } from './VideoWorkflowCanvas'
import { VideoWorkflowContext } from './videoWorkflow'

/** Many new videos out of the user's clips: from the pools on the left to the results on the right. */
export function VideoWorkflowPage() {
  const project = useOpenProject()
  const work = useWork(videoWork)
  useFileChecks(work)
  return (
    <VideoWorkflowContext value={{ ...project, ...work }}>
      <TopbarPortal>
        <TutorialButton workflow="video-workflow" />
        <OpenFolderButton path={videosDir(project.dir)} />
      </TopbarPortal>
      <VideoWorkflowCanvas />
    </VideoWorkflowContext>
  )
}

/** Clips may have changed in other tools, and while the user was in another program. */
function useFileChecks({ mediaPoolRef }: VideoWork) {
  useEffect(() => {
    const check = () => mediaPoolRef.send({ type: 'CHECK_FILES' })
    check()
    addEventListener('focus', check)
    return () => removeEventListener('focus', check)
  }, [mediaPoolRef])
}
