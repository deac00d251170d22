/*
 * Joins the strip of videos with their export and its outcome in one card. While a run exists its
 * progress takes the place of the offer, so a second export can't be started from here. Below them
 * the summary of the last export stays for as long as the state holds one.
 */
import { useTranslation } from 'react-i18next'
import { TITLE_CARD_DIR } from '../../../../common/projects'
import { joinHostPath } from '../../../client/ipcClient'
import { OpenFolderButton } from '../../../media/OpenFolderButton'
import { useOpenProject } from '../../../project/activeProject'
import { ExportFailures } from '../../../project/exportWorkflow/ExportFailures'
import { ExportOffer } from '../../../project/exportWorkflow/ExportOffer'
import { ExportProgress } from '../../../project/exportWorkflow/ExportProgress'
import { LateTexts } from '../workflow/LateTexts'
import { useTitleWorkflow } from '../workflow/titleWorkflow'
import { useExportTexts } from '../workflow/useExportTexts'
import { BatchVideoStrip } from './BatchVideoStrip'
import { TitleCard } from './TitleCard'

/** The videos, and what has become of them. */
export function BatchTitleCard() {
  const { t } = useTranslation()
  const { state, actions, plan } = useTitleWorkflow()
  // ExportProgress gets one length per video of the run, and 1 where the length isn't known. The
  // offer deals in paths but handleRenderOnly in ids, so the chosen paths are looked up among the
  // videos first.
  const { run, rendering, videos, templateReady } = state
  const texts = useExportTexts()
  const { due, untouched, done, offered } = plan
  // Without videos need is 'needsVideos'. With some, but none offered, it is 'needsText', though
  // only once templateReady holds; until then it is false and the prospect of texts stays. The
  // hint replaces that prospect only if it is a plain string.
  const hasNone = due.length + untouched.length + done.length === 0
  // The workflow names its steps there.
  const need = hasNone ? 'needsVideos' : templateReady && offered.length === 0 && 'needsText'
  return (
    <TitleCard title={t('autoThumbnail.configTitle')} description={t('autoThumbnail.batchHint')}>
      <BatchVideoStrip />
      <LateTexts />
      {run ? (
        <ExportProgress
          run={run}
          secs={run.videos.map(({ durationSec }) => durationSec ?? 1)}
          onCancel={actions.handleCancel}
        />
      ) : (
        <ExportOffer
          {...texts}
          action={t('autoThumbnail.batchTitle')}
          prospect={
            need && typeof texts.prospect === 'string' ? t(`autoThumbnail.${need}`) : texts.prospect
          }
          plan={plan}
          isExporting={false}
          isBusy={rendering}
          onExport={(paths) =>
            actions.handleRenderOnly(
              videos.filter(({ path }) => paths.includes(path)).map(({ id }) => id),
            )
          }
        />
      )}
      <Outcome />
    </TitleCard>
  )
}

/** How the last export went. */
function Outcome() {
  const { t } = useTranslation()
  const { dir } = useOpenProject()
  const { summary } = useTitleWorkflow().state
  // Nothing has been exported yet. Afterwards the same sentence heads the failures or stands
  // alone, while the folder button depends on summary.done only: with one video made and one
  // failed, both the failures and the button show.
  if (!summary) return null
  const made = t('autoThumbnail.batchDone', { ...summary })
  return (
    <>
      {summary.failures.length > 0 ? (
        <ExportFailures
          failures={summary.failures}
          title={made}
          stopped={(name) => t('autoThumbnail.batchStopped', { name })}
        />
      ) : (
        <p role="status" className="font-medium text-sm">
          {made}
        </p>
      )}
      {summary.done > 0 && (
        <OpenFolderButton className="justify-self-start" path={joinHostPath(dir, TITLE_CARD_DIR)} />
      )}
    </>
  )
}
