/*
 * Puts together the step that posts: the start and cancel buttons, the size of the run, the
 * banners and the advice on uploading. The parts mostly look after themselves; this one only hands
 * on the run and decides on the keep-awake banner. After a start without a problem, StartAndCancel
 * calls back and the view is led to the results.
 */
import { useTranslation } from 'react-i18next'
import { ColoredSourceHandle, TargetHandle } from '../../../kit/canvas/handles'
import { NodeCard, NodeFrame } from '../../../kit/canvas/nodeParts'
import { useStepTexts } from '../../../project/useStepTexts'
import { useTikTokWork } from '../work/tiktokWork'
import { BatchWaitBanner } from './BatchWaitBanner'
import { KeepAwakeBanner } from './KeepAwakeBanner'
import { RunSize } from './RunSize'
import { SafeUploadScheduleList } from './SafeUploadScheduleList'
import { StartAndCancel } from './StartAndCancel'
import { useLeadTo } from './useLeadTo'

/** The button that begins, how much it posts, and what to mind. */
export function TikTokPostNode() {
  const { t } = useTranslation()
  // Both decide on the keep-awake banner: it shows only while the blocker is that there are no
  // videos and the run is not waiting.
  const { run, blocker } = useTikTokWork()
  const leadTo = useLeadTo()
  return (
    <NodeFrame label={t('tiktokWorkflow.tabPost')} step={useStepTexts('tiktokWorkflow.step4')}>
      <TargetHandle position="top" />
      <NodeCard className="gap-3 p-4 text-sm">
        <StartAndCancel onStart={() => leadTo('results')} />
        <RunSize />
        <BatchWaitBanner run={run} />
        {/* Else what stands above asks for it. */}
        {blocker === 'noVideos' && run.kind !== 'waiting' && <KeepAwakeBanner />}
        <div className="mt-1 grid gap-1 border-t pt-4">
          <h3 className="font-medium">{t('safeUploadTip.title')}</h3>
          <p className="text-muted-foreground text-xs">{t('safeUploadTip.description')}</p>
        </div>
        <SafeUploadScheduleList className="[&>dl]:grid-cols-2" />
      </NodeCard>
      <ColoredSourceHandle position="right" />
    </NodeFrame>
  )
}
