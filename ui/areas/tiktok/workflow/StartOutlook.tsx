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
  const { profiles, drafts, actions } = useTikTokWork()
  const outlook = useOutlook()
  const filled = profiles.filter(({ id }) => outlook[id])
  if (filled.length === 0) return null
  return (
    <section className="grid gap-1 text-xs">
      <h3 className="font-medium text-sm">{t('tiktok.uploader.outlook.title')}</h3>
      <ul className="nowheel grid max-h-40 gap-1.5 overflow-y-auto">
        {filled.map((profile) => {
          const { id } = profile
          const name = profileDisplayName(profile)
          const isLeftOut = drafts[id]?.isLeftOut ?? false
          return (
            <li key={id}>
              <Label className="flex items-start gap-2 font-normal text-xs">
                <Checkbox
                  aria-label={t('tiktok.uploader.outlook.include', { name })}
                  checked={!isLeftOut}
                  onCheckedChange={(checked) => actions.setLeftOut(id, !checked)}
                />
                <span className="grid min-w-0 gap-0.5 leading-snug">
                  <span className="truncate font-medium">{name}</span>
                  <span className="text-muted-foreground tabular-nums">
                    {isLeftOut ? t('tiktok.uploader.outlook.leftOut') : <Share of={outlook[id]} />}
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

function Share({ of: outlook }: { of: Outlook | undefined }) {
  const { t } = useTranslation()
  const whenText = useWhenText()
  if (!outlook) return null
  return [t('tiktok.uploader.accountVideos', { count: outlook.count }), whenText(outlook)]
    .filter(Boolean)
    .join(' · ')
}

/** Says when the videos of a start appear; nothing where that is at once. */
export function useWhenText() {
  const { t } = useTranslation()
  return ({ from, to }: Outlook): string | null => {
    if (from === null || to === null) return null
    return from === to
      ? t('tiktok.uploader.outlook.one', { from: momentText(from) })
      : t('tiktok.uploader.outlook.many', { from: momentText(from), to: momentText(to, from) })
  }
}
