/*
 * Shows how many videos one account's draft holds, as a badge that turns red when the account has
 * an issue. The number comes from the draft, while the text beside the choice comes from the
 * outlook. Ticking or clearing the box goes through the shared actions, and the box is then drawn
 * from the shared state again.
 */
import { useTranslation } from 'react-i18next'
import { Badge } from '../../../kit/controls/Badge'
import { Checkbox } from '../../../kit/controls/Checkbox'
import { Label } from '../../../kit/controls/Label'
import { profileDisplayName, type TikTokProfile } from '../work/tiktokProfiles'
import { useOutlook, useTikTokWork } from '../work/tiktokWork'
import { useWhenText } from './useWhenText'

/** How many videos an account is to post. Where several accounts have some, one can be left out. */
export function AccountVideoCount({ profile }: { profile: TikTokProfile }) {
  const { t } = useTranslation()
  const { drafts, tabIssues, actions } = useTikTokWork()
  const outlook = useOutlook()
  const whenText = useWhenText()
  const { id } = profile
  const { videos = [], isLeftOut = false } = drafts[id] ?? {}
  if (videos.length === 0) return null

  const count = (
    <Badge variant={tabIssues[id] ? 'destructive' : 'secondary'} className="rounded-full px-2">
      {t('sceneWorkflow.toolVideoCount', { count: videos.length })}
    </Badge>
  )
  const own = outlook[id]
  // With one account in the outlook there is nothing to choose between, so the bare badge is
  // enough. An account that is left out keeps its checkbox even then, or it could not be put back
  // from here.
  if (!own || (Object.keys(outlook).length === 1 && !isLeftOut)) return count
  const outcome = isLeftOut ? t('tiktok.uploader.outlook.leftOut') : whenText(own)
  return (
    <Label title={outcome}>
      {count}
      <Checkbox
        aria-label={t('tiktok.uploader.outlook.include', { name: profileDisplayName(profile) })}
        aria-description={outcome}
        checked={!isLeftOut}
        onCheckedChange={(checked) => actions.setLeftOut(id, !checked)}
      />
    </Label>
  )
}
