/*
 * Sets up the video workflow of the open project, passes it down by context and shows one of three
 * views. A running, completed or failed batch takes the whole page; otherwise a local flag chooses
 * between the form and the list. That flag stays set while a batch runs, so leaving the result has
 * to reset the batch and set the flag anew.
 */
import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { HeaderContent } from '../../../kit/content/HeaderContent'
import { useOpenProject } from '../../../project/activeProject'
import { useNews, useWork } from '../../../project/work'
import { SafeUploadTipDialog } from '../../tiktok/SafeUploadTipDialog'
import { useSafeUploadTip } from '../../tiktok/useSafeUploadTip'
import { videoWork } from '../work/videoWork'
import { useFileChecks } from '../workflow/useFileChecks'
import {
  isBusy,
  useBatch,
  useMadeVideos,
  useVideoWorkflow,
  VideoWorkflowContext,
} from '../workflow/videoWorkflow'
import { CreateView } from './CreateView'
import { ProcessingView } from './ProcessingView'
import { VideoList } from './VideoList'

/** The batch of the video workflow, as a form instead of a canvas. */
export function VideoGeneratorPage() {
  const { t } = useTranslation()
  const project = useOpenProject()
  const work = useWork(videoWork)
  const made = useMadeVideos(project, work)
  useFileChecks(work)
  useNews(videoWork)
  return (
    <VideoWorkflowContext value={{ ...project, ...work, made }}>
      <HeaderContent
        title={t('tools.videoGenerator.name')}
        description={t('tools.videoGenerator.description')}
      >
        <Views />
      </HeaderContent>
    </VideoWorkflowContext>
  )
}

function Views() {
  const { batchRef } = useVideoWorkflow()
  const [isCreating, setCreating] = useState(false)
  const isComplete = useBatch((batch) => batch.matches({ run: 'complete' }))
  const isProcessing = useBatch(
    (batch) =>
      isBusy(batch) || batch.matches({ run: 'complete' }) || batch.matches({ run: 'error' }),
  )
  const tip = useSafeUploadTip(isComplete)

  useEffect(
    () => () => {
      // Runs when the page is left. The actor may have been stopped by then, so its status is
      // checked before an event is sent.
      const batch = batchRef.getSnapshot()
      // What went wrong stays until the user has gone on from it.
      if (
        batch.status === 'active' &&
        batch.matches({ run: 'complete' }) &&
        !batch.context.batchError
      ) {
        batchRef.send({ type: 'RESET' })
      }
    },
    [batchRef],
  )

  function goOn(isCreating: boolean) {
    // Without the reset the batch would still match complete or error, and the processing view
    // would stay whatever the flag says.
    batchRef.send({ type: 'RESET' })
    setCreating(isCreating)
  }
  return (
    <>
      {isProcessing ? (
        <ProcessingView onBack={() => goOn(false)} onCreate={() => goOn(true)} />
      ) : isCreating ? (
        <CreateView onBack={() => setCreating(false)} />
      ) : (
        <VideoList onCreate={() => setCreating(true)} />
      )}
      <SafeUploadTipDialog tip={tip} />
    </>
  )
}
