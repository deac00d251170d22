/*
 * Draws the step with the accounts as a card on the canvas, one row for each profile in the shared
 * work state, and the number of profiles in its label. It changes nothing itself: accounts are
 * managed on another page, to which the last list item links. That item is inside the scrolling
 * list but sticks to its bottom, so it stays in reach however many accounts there are.
 */
import { Settings } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { ColoredSourceHandle } from '../../../kit/canvas/handles'
import { CANVAS_COLUMN, CANVAS_SCROLL } from '../../../kit/canvas/markers'
import { NodeCard, NodeFrame } from '../../../kit/canvas/nodeParts'
import { Button } from '../../../kit/controls/Button'
import { Link } from '../../../kit/Link'
import { useStepTexts } from '../../../project/useStepTexts'
import { useTikTokWork } from '../work/tiktokWork'
import { NoAccount } from './NoAccount'
import { TikTokAccountRow } from './TikTokAccountRow'

/** The accounts that videos can be posted to, and how much each may still post today. */
export function TikTokAccountsNode() {
  const { t } = useTranslation()
  // Can be empty. Then the hint about the missing account stands above a list that holds nothing
  // but the link, so there is still a way to the page where accounts are managed.
  const { profiles } = useTikTokWork()
  return (
    <NodeFrame
      label={`${t('tiktokWorkflow.tabAccounts')} (${profiles.length})`}
      step={useStepTexts('tiktokWorkflow.step1')}
    >
      <NodeCard className={`overflow-hidden ${CANVAS_COLUMN}`}>
        {profiles.length === 0 && <NoAccount />}
        <ul
          className={`flex min-h-0 grow flex-col scroll-pb-14 px-2 pt-2 *:shrink-0 ${CANVAS_SCROLL}`}
        >
          {profiles.map((profile) => (
            <TikTokAccountRow key={profile.id} profile={profile} />
          ))}
          <li className="sticky bottom-0 mt-auto grid bg-card py-2">
            <Button
              variant="ghost"
              className="justify-start text-muted-foreground"
              render={<Link to="/tiktok-profiles" />}
            >
              <Settings />
              {t('tiktok.profiles.manageDialogTitle')}
            </Button>
          </li>
        </ul>
      </NodeCard>
      <ColoredSourceHandle position="right" />
    </NodeFrame>
  )
}
