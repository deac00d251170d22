import { useTranslation } from 'react-i18next'
import { Badge } from '../../../kit/controls/Badge'
import { TopbarPortal, topbarInlineHostId } from '../../../kit/layout/TopbarPortal'
import { Tooltip, TooltipPopup, TooltipTrigger } from '../../../kit/overlays/Tooltip'
import { TutorialButton } from '../../../project/tutorial/Tutorial'
import { TikTokRuntimeCard } from '../work/TikTokRuntimeCard'
import { useTikTokRuntime } from '../work/tiktokRuntime'
import { TikTokDailyRemainingBadge } from './TikTokDailyRemainingBadge'
import { TikTokWorkflowCanvas } from './TikTokWorkflowCanvas'

/** Which account posts which videos, and when. */
export function TikTokWorkflowPage() {
  const { state, openInstall, refresh } = useTikTokRuntime()
  return (
    <>
      <TopbarPortal hostId={topbarInlineHostId}>
        <TikTokDailyRemainingBadge />
        {state.kind === 'ready' && state.status.standIn && <StandInBadge />}
      </TopbarPortal>
      <TopbarPortal>
        <TutorialButton workflow="tiktok-workflow" />
      </TopbarPortal>
      {state.kind === 'ready' ? (
        <TikTokWorkflowCanvas />
      ) : (
        <TikTokRuntimeCard state={state} onInstall={openInstall} onRecheck={refresh} />
      )}
    </>
  )
}

/** Always in view, whatever step the user looks at. */
function StandInBadge() {
  const { t } = useTranslation()
  // Rendering the badge as a real button lets the keyboard reach the tooltip too, and no delay
  // means that hovering opens it at once.
  return (
    <Tooltip>
      <TooltipTrigger delay={0} render={<Badge variant="info" render={<button type="button" />} />}>
        {t('tiktok.standInBadge')}
      </TooltipTrigger>
      <TooltipPopup className="max-w-72">{t('tiktok.standIn')}</TooltipPopup>
    </Tooltip>
  )
}
