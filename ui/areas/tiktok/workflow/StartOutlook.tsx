/*
 * Lists the accounts that have an outlook, each with its video count, its times and a checkbox
 * that leaves it out of the start. The outlook and the drafts are both looked up by profile id,
 * and the checkbox writes to the draft through setLeftOut, which the total and the row then read
 * back. The wording of the times is a hook of its own, so it can be used elsewhere too.
 */
import { useTranslation } from 'react-i18next'
import { Checkbox } from '../../../kit/controls/Checkbox'
import { Label } from '../../../kit/controls/Label'
import { profileDisplayName } from '../work/tiktokProfiles'
import type { Outlook } from '../work/tiktokState'
import { useOutlook, useTikTokWork } from '../work/tiktokWork'
import { momentText } from './queue/clockText'

/** Before a start: how many videos each account gets, and when. One can be left out. */
export function StartOutlook() {
  const { t } = useTranslation()
  const { profiles, drafts, dailyLimit, actions } = useTikTokWork()
  const outlook = useOutlook()
  // Leaving an account out does not filter it away here, or its checkbox would be gone and it
  // could not be taken in again.
  const filled = profiles.filter(({ id }) => outlook[id])
  if (filled.length === 0) return null
  // Counts only what is to be posted: with 3 and 2 videos and the second account left out, the
  // total is 3. If both are left out it is 0, and the preview line goes while the list stays.
  const total = filled.reduce(
    (sum, { id }) => sum + (drafts[id]?.isLeftOut ? 0 : (outlook[id]?.count ?? 0)),
    0,
  )
  return (
    <section className="grid gap-2 text-xs">
      {total > 0 && <p>{t('refactor.batchPreview', { count: total, limit: dailyLimit })}</p>}
      <ul className="nowheel grid max-h-40 gap-1.5 overflow-y-auto pe-2">
        {filled.map((profile) => {
          const { id } = profile
          const name = profileDisplayName(profile)
          // An account without a draft counts as included, just as in the total.
          const isLeftOut = drafts[id]?.isLeftOut ?? false
          return (
            <li key={id}>
              <Label className="flex items-start gap-2 font-normal sm:text-xs">
                <Checkbox
                  aria-label={t('tiktok.uploader.outlook.include', { name })}
                  checked={!isLeftOut}
                  onCheckedChange={(checked) => actions.setLeftOut(id, !checked)}
                />
                <span className="grid min-w-0 grow gap-0.5 leading-snug tabular-nums">
                  <span className="flex gap-2">
                    <span className="grow truncate font-medium">{name}</span>
                    {t('tiktok.uploader.accountVideos', { count: outlook[id]?.count ?? 0 })}
                  </span>
                  <span className="text-muted-foreground">
                    {isLeftOut ? t('tiktok.uploader.outlook.leftOut') : <When of={outlook[id]} />}
                  </span>
                </span>
              </Label>
            </li>
          )
        })}
      </ul>
    </section>
  )
}

/**
 * Mounted only for an account that is not left out. A null text leaves the second line of the row
 * empty.
 */
const When = ({ of: outlook }: { of: Outlook | undefined }) => {
  const whenText = useWhenText()
  return outlook && whenText(outlook)
}

/** Says when the videos of a start appear; nothing where that is at once. */
export function useWhenText() {
  const { t } = useTranslation()
  // One missing end is enough for no text. Equal ends, as with a single video, name one moment;
  // otherwise both are named, and the later one is worded with the first at hand.
  return ({ from, to }: Outlook): string | null => {
    if (from === null || to === null) return null
    return from === to
      ? t('tiktok.uploader.outlook.one', { from: momentText(from) })
      : t('tiktok.uploader.outlook.many', { from: momentText(from), to: momentText(to, from) })
  }
}
