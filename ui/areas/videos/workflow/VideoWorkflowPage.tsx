/*
 * Joins the open project, its pools and batch, and the videos made so far into one context, from
 * which the nodes of the canvas read. While the page is open it also has the files checked, and on
 * opening it announces clips that other tools have sent. Those arrivals are shared state that is
 * emptied when the page closes, so each is announced once.
 */
import { useEffect, useEffectEvent } from 'react'
import { useTranslation } from 'react-i18next'
import { toast } from 'sonner'
import type { PoolKey } from '../../../../common/videos'
import { TopbarPortal } from '../../../kit/layout/TopbarPortal'
import { OpenFolderButton } from '../../../media/OpenFolderButton'
import { useOpenProject } from '../../../project/activeProject'
import { TutorialButton } from '../../../project/tutorial/Tutorial'
import { useWork } from '../../../project/work'
import { videosDir } from '../work/batchSteps'
import { type VideoWork, videoWork } from '../work/videoWork'
import { GENERATOR_SECTIONS } from './sections'
import { useFileChecks } from './useFileChecks'
import { VideoWorkflowCanvas } from './VideoWorkflowCanvas'
import { useMadeVideos, VideoWorkflowContext } from './videoWorkflow'
import { useVideoWorkflowTexts } from './videoWorkflowTexts'

/** Many new videos out of the user's clips: from the pools on the left to the results on the right. */
export function VideoWorkflowPage() {
  const project = useOpenProject()
  const work = useWork(videoWork)
  const made = useMadeVideos(project, work)
  useFileChecks(work)
  useArrivals(work)
  return (
    <VideoWorkflowContext value={{ ...project, ...work, made }}>
      <TopbarPortal>
        <TutorialButton workflow="video-workflow" />
        <OpenFolderButton path={videosDir(project.dir)} />
      </TopbarPortal>
      <VideoWorkflowCanvas />
    </VideoWorkflowContext>
  )
}

/** Says what other tools have put here, where the canvas opens. */
function useArrivals({ arrivals }: VideoWork) {
  const { t } = useTranslation()
  const texts = useVideoWorkflowTexts()
  // An effect event reads the current texts without making them a dependency; otherwise a change
  // of language would run the cleanup below and drop the arrivals.
  const tell = useEffectEvent(() => {
    // A file that went into two pools counts once.
    const files = new Set([...arrivals.get().values()].flat())
    const hasArrivals = (pool: PoolKey) => (arrivals.get().get(pool) ?? []).length > 0
    const sections = GENERATOR_SECTIONS.filter(
      ({ video, audio }) => hasArrivals(video) || hasArrivals(audio),
    )
    const names = sections.map(({ key }) => t(`sections.${key}.label`)).join(', ')
    if (files.size > 0) toast.success(texts.arrived(files.size, names))
  })
  // Emptied on leaving and not right after the message, because the canvas also picks its view by
  // the arrivals.
  useEffect(() => {
    tell()
    return () => arrivals.set(new Map())
  }, [arrivals])
}
