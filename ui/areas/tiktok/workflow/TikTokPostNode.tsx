import { useTranslation } from 'react-i18next'
import { ColoredSourceHandle, TargetHandle } from '../../../kit/canvas/handles'
import { NodeCard, NodeFrame } from '../../../kit/canvas/nodeParts'
import { useStepTexts } from '../../../project/useStepTexts'
import { StandInNotice } from '../work/StandInNotice'
import { useTikTokRuntime } from '../work/tiktokRuntime'
import { useTikTokWork } from '../work/tiktokWork'
import { BatchWaitBanner } from './BatchWaitBanner'
import { KeepAwakeBanner } from './KeepAwakeBanner'
import { SafeUploadScheduleList } from './SafeUploadScheduleList'
import { StartAndCancel } from './StartAndCancel'
import { StartOutlook } from './StartOutlook'
import { useLeadTo } from './useLeadTo'
import { useRemainingToday } from './useRemainingToday'

/** The button that begins, what it posts, and what to mind. */
export function TikTokPostNode() {
  const { t } = useTranslation()
  const { run, blocker } = useTikTokWork()
  const leadTo = useLeadTo()
  return (
    <NodeFrame
      label={t('tiktokWorkflow.tabPost')}
      step={useStepTexts('tiktokWorkflow.step4')}
      actions={
        <p className="text-muted-foreground text-sm">
          {t('workflow.quotaLeftDaily', { remaining: useRemainingToday() })}
        </p>
      }
    >
      <TargetHandle position="top" />
      <NodeCard className="gap-2.5 p-3 text-sm">
        <StartAndCancel onStart={() => leadTo('results')} />
        <BatchWaitBanner run={run} />
        {blocker === 'noVideos' && <KeepAwakeBanner />}
        <StartOutlook />
        <div className="grid gap-1">
          <h3 className="font-medium">{t('safeUploadTip.title')}</h3>
          <p className="text-muted-foreground text-xs">{t('safeUploadTip.description')}</p>
        </div>
        <SafeUploadScheduleList className="[&>dl]:grid-cols-2" />
      </NodeCard>
      <div className="absolute inset-x-0 top-full mt-3">
        <StandInNotice runtime={useTikTokRuntime().state} />
      </div>
      <ColoredSourceHandle position="right" />
    </NodeFrame>
  )
}
