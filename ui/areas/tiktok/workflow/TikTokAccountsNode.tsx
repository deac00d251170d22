import { Settings } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { ColoredSourceHandle } from '../../../kit/canvas/handles'
import { CANVAS_COLUMN, CANVAS_LIST } from '../../../kit/canvas/markers'
import { NodeCard, NodeFrame } from '../../../kit/canvas/nodeParts'
import { Button } from '../../../kit/controls/Button'
import { Link } from '../../../kit/Link'
import { useStepTexts } from '../../../project/useStepTexts'
import { useTikTokWork } from '../work/tiktokWork'
import { FIRST_ROW } from './firstRow'
import { NoAccount } from './NoAccount'
import { TikTokAccountRow } from './TikTokAccountRow'

/** The accounts that videos can be posted to, and how much each may still post today. */
export function TikTokAccountsNode() {
  const { t } = useTranslation()
  const { profiles } = useTikTokWork()
  return (
    <NodeFrame
      label={`${t('tiktokWorkflow.tabAccounts')} (${profiles.length})`}
      step={useStepTexts('tiktokWorkflow.step1')}
      className={FIRST_ROW}
    >
      <NodeCard className={`overflow-hidden ${CANVAS_COLUMN}`}>
        {profiles.length > 0 ? (
          <ul className={`grid min-h-0 grow grid-cols-1 content-start p-2 ${CANVAS_LIST}`}>
            {profiles.map((profile) => (
              <TikTokAccountRow key={profile.id} profile={profile} />
            ))}
          </ul>
        ) : (
          <div className="grow">
            <NoAccount />
          </div>
        )}
        <Button
          variant="ghost"
          className="m-2 justify-start text-muted-foreground"
          render={<Link to="/tiktok-profiles" />}
        >
          <Settings />
          {t('tiktok.profiles.manageDialogTitle')}
        </Button>
      </NodeCard>
      <ColoredSourceHandle position="right" />
    </NodeFrame>
  )
}
