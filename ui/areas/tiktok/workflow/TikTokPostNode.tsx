import { useTranslation } from 'react-i18next'
import { toast } from 'sonner'
import { MAX_POSTS_PER_PROFILE_PER_DAY } from '../../../../common/tiktok'
import { ColoredSourceHandle, TargetHandle } from '../../../kit/canvas/handles'
import { CanvasWarning, NodeCard, NodeFrame } from '../../../kit/canvas/nodeParts'
import { focusNode } from '../../../kit/canvas/useLeadToStep'
import { Button } from '../../../kit/controls/Button'
import { useFileProblemText } from '../../../media/fileProblems'
import { useWork } from '../../../project/work'
import { StandInNotice } from '../work/StandInNotice'
import { INTERVAL_MINUTES } from '../work/schedule'
import { profileDisplayName } from '../work/tiktokProfiles'
import { useTikTokRuntime } from '../work/tiktokRuntime'
import { tiktokWork, useTikTokWork } from '../work/tiktokWork'
import { BatchWaitBanner } from './BatchWaitBanner'
import { SafeUploadScheduleList } from './SafeUploadScheduleList'
import { useLeadTo } from './useLeadTo'
import { useRemainingToday } from './useRemainingToday'

/** What to mind before posting, and the button that begins. */
export function TikTokPostNode() {
  const { t } = useTranslation()
  const { run } = useTikTokWork()
  return (
    <NodeFrame
      label={t('tiktokWorkflow.tabPost')}
      className="w-[400px]"
      actions={
        <p className="text-muted-foreground text-sm">
          {t('workflow.quotaLeftDaily', { remaining: useRemainingToday() })}
        </p>
      }
    >
      <TargetHandle position="left" />
      <NodeCard className="gap-2.5 p-3 text-sm">
        <div className="grid gap-1">
          <h3 className="font-medium">{t('safeUploadTip.title')}</h3>
          <p className="text-muted-foreground text-xs">{t('safeUploadTip.description')}</p>
        </div>
        <SafeUploadScheduleList />
        <CanvasWarning>
          <strong className="font-medium">{t('tiktok.uploader.keepAwake.title')}</strong>
          <span className="text-muted-foreground text-xs">
            {t('tiktok.uploader.keepAwake.body', {
              limit: MAX_POSTS_PER_PROFILE_PER_DAY,
              minutes: INTERVAL_MINUTES.min,
            })}
          </span>
        </CanvasWarning>
        <BatchWaitBanner run={run} />
        <StartAndCancel />
      </NodeCard>
      <div className="absolute inset-x-0 top-full mt-3">
        <StandInNotice runtime={useTikTokRuntime().state} />
      </div>
      <ColoredSourceHandle position="right" />
    </NodeFrame>
  )
}

/** More videos can be added at any time, and what is under way can be cancelled at any time. */
function StartAndCancel() {
  const { t } = useTranslation()
  const { actions, isReady, profiles, tabIssues, blocker, busy, startProblem } = useTikTokWork()
  const { state } = useWork(tiktokWork)
  const affected = profiles.find(({ id }) => tabIssues[id] && tabIssues[id] === blocker)
  const fileProblemText = useFileProblemText()
  const leadTo = useLeadTo()

  function cancel() {
    actions.cancelAll()
    toast.info(t('tiktok.uploader.takenBack'))
    focusNode('post') // the button goes once nothing is posted any more
  }
  async function start() {
    await actions.start()
    if (!state.get().startProblem) leadTo('results')
  }

  return (
    <>
      {startProblem && (
        <p role="alert" className="text-destructive-foreground">
          {fileProblemText(startProblem) ?? t('tiktok.uploader.startFailed')}
        </p>
      )}
      {blocker && !(busy && blocker === 'noVideos') && (
        <p className="text-warning-foreground text-xs">
          {affected && <strong className="font-medium">{profileDisplayName(affected)}: </strong>}
          {t(`tiktok.uploader.disabled.${blocker}`)}
        </p>
      )}
      <div className="flex gap-2">
        <Button className="grow" loading={!isReady} disabled={blocker !== null} onClick={start}>
          {t(busy ? 'tiktok.uploader.startMore' : 'tiktok.uploader.start')}
        </Button>
        {busy && (
          <Button variant="destructive-outline" onClick={cancel}>
            {t('tiktok.uploader.cancelAll')}
          </Button>
        )}
      </div>
    </>
  )
}
