/*
 * Lists the videos found for the project's batches, with a question before deleting and a button
 * that leads to the form. The texts are specific to this page; the list itself is shared.
 */
import { Plus } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { OutputList } from '../../../project/outputs/OutputList'
import { useWorkflowOutputs } from '../../../project/outputs/workflowOutputs'
import { videosDir } from '../work/batchSteps'
import { useVideoWorkflow } from '../workflow/videoWorkflow'

/**
 * Kept outside the component so that each render passes the same array.
 */
const OWN_VIDEOS = ['batch'] as const

/** All videos that the project's batches have made, the latest first. */
export function VideoList({ onCreate }: { onCreate(): void }) {
  const { t } = useTranslation()
  const { dir } = useVideoWorkflow()
  const { videos, listing } = useWorkflowOutputs(dir, OWN_VIDEOS)
  // Until the listing is there, an empty list would wrongly tell the user that there are no
  // videos.
  if (listing.isPending) return null
  return (
    <OutputList
      title={t('output.listTitle', { count: videos.length })}
      folder={videosDir(dir)}
      files={videos}
      label={t('output.colName')}
      create={{ label: t('output.createButton'), icon: Plus, onCreate }}
      empty={{ title: t('output.emptyTitle'), description: t('output.emptyDesc') }}
      question={{
        title: t('output.deleteConfirmTitle'),
        description: t('output.deleteConfirmMessage'),
      }}
    />
  )
}
