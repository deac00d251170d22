/*
 * Shows the project's voices with the progress of those being made, an error if there is one, or a
 * placeholder when there is nothing to tell. The jobs come from the flow context, already limited
 * by the canvas to those made since the last reset. Which voice is being kept or deleted is local
 * state of the list, and the two dialogs at its end act on it.
 */
import { TriangleAlert } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { ColoredSourceHandle, TargetHandle } from '../../../kit/canvas/handles'
import { CANVAS_COLUMN, CANVAS_LIST } from '../../../kit/canvas/markers'
import { NodeCard, NodeFrame } from '../../../kit/canvas/nodeParts'
import { Alert, AlertTitle } from '../../../kit/content/Alert'
import { GrowingRows } from '../../../kit/content/GrowingRows'
import { JobEmpty } from '../../../kit/job/JobEmpty'
import { JobHeader } from '../../../kit/job/JobHeader'
import { SaveVoiceDialog } from '../form/SaveVoiceDialog'
import { voiceErrorText, voiceJobNames } from '../form/voiceTexts'
import { DeleteVoiceDialog } from '../jobs/DeleteVoiceDialog'
import { useCountsCredits, useVoiceFlow } from '../work/voiceFlow'
import { useResultsTitle } from './useResultsTitle'
import { VoiceResultRow } from './VoiceResultRow'

/** The voices of the project, and how far the next ones are. */
export function VoiceResultsNode() {
  const { t } = useTranslation()
  const { state } = useVoiceFlow()
  const { jobs, isBusy } = state
  // An error doesn't hide the voices already there, but it does replace the placeholder for an
  // empty list.
  const problem = voiceErrorText(state, t)
  const title = t('voiceWorkflow.tabResults')
  return (
    <NodeFrame label={title} step={{ title }}>
      <TargetHandle position="left" />
      <NodeCard className={`gap-3 p-4 ${CANVAS_COLUMN}`}>
        {problem && (
          <Alert variant="error">
            <TriangleAlert aria-hidden />
            <AlertTitle>{problem}</AlertTitle>
          </Alert>
        )}
        {(isBusy || jobs.length > 0) && <Header />}
        {jobs.length > 0 && <Voices />}
        {!isBusy && !problem && jobs.length === 0 && (
          <JobEmpty>{t('voiceWorkflow.resultsEmpty')}</JobEmpty>
        )}
      </NodeCard>
      <ColoredSourceHandle position="bottom" />
    </NodeFrame>
  )
}

/**
 * Shown while busy even before the first job is listed, so progress is seen from the start.
 */
function Header() {
  const { t } = useTranslation()
  const { isBusy, batch } = useVoiceFlow().state
  const title = useResultsTitle()
  const { running, done, started } = batch.summary
  const isBatchRunning = batch.active && running > 0
  // A batch with 2 of 8 done has a share of 0.25, which fills 1 of 4 below. With no batch running
  // the share is 1 and all 4 are filled, unless the flow is busy, which gives 0. The division is
  // made only while some voices are running.
  const share = isBatchRunning ? done / started : 1
  return (
    <>
      <p role="status" className="sr-only">
        {/* Not each voice of many, and the frame tells of the end. */}
        {isBusy ? title : isBatchRunning && t('voice.status.processing')}
      </p>
      <JobHeader title={title} filled={isBusy ? 0 : share * 4} className="h-24" />
    </>
  )
}

function Voices() {
  const { t } = useTranslation()
  const { state, actions } = useVoiceFlow()
  const isFree = !useCountsCredits()
  const { jobs, resultJob, keptJobId } = state
  // Runs parallel to jobs: the row at an index takes the name at that index, so both have to come
  // from the same list.
  const names = voiceJobNames(jobs, t)
  const [isKeeping, setKeeping] = useState(false)
  const [deletedId, setDeletedId] = useState<string | null>(null)
  // Only the id is kept in state and the job is looked up on each render, so the dialog gets the
  // job as it is now, and null once it has left the list.
  const deleted = jobs.find(({ id }) => id === deletedId) ?? null // it may arrive meanwhile
  const keep = { isKept: keptJobId === resultJob?.id, onKeep: () => setKeeping(true) }
  // Only the latest result can be kept, and only if it was designed and its file is here. The row
  // of any other job gets no keep at all.
  const canKeep = resultJob?.kind === 'design' && resultJob.localPath !== undefined
  return (
    <>
      <ul className={`-mx-1 grid min-h-0 grow grid-cols-1 content-start gap-2 px-1 ${CANVAS_LIST}`}>
        <GrowingRows rows={jobs} end="li">
          {(job, index) => (
            <VoiceResultRow
              key={job.id}
              job={job}
              name={names[index] ?? ''}
              keep={canKeep && job.id === resultJob.id ? keep : undefined}
              onDelete={() => setDeletedId(job.id)}
            />
          )}
        </GrowingRows>
      </ul>
      <DeleteVoiceDialog
        job={deleted}
        isFree={isFree}
        onConfirm={() => {
          // The job may have gone while the dialog was open; then there is nothing to delete and
          // the dialog just closes.
          if (deleted) actions.handleDeleteJob(deleted)
          setDeletedId(null)
        }}
        onCancel={() => setDeletedId(null)}
      />
      {resultJob && (
        <SaveVoiceDialog job={resultJob} open={isKeeping} onClose={() => setKeeping(false)} />
      )}
    </>
  )
}
