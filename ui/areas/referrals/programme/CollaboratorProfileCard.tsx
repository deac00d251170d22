/*
 * Shows a collaborator's level, commission rate and upline as figures, and beneath them the
 * referral link with a field to copy it. Everything comes from the `profile` passed in; nothing is
 * loaded here.
 */
import { useTranslation } from 'react-i18next'
import type { CollaboratorProfile } from '../../../../common/referrals'
import { formatRate } from '../../../kit/format'
import { CopyField } from '../parts/CopyField'
import { Figures } from '../parts/Figures'

/** Where the user stands in the programme. */
export function CollaboratorProfileCard({ profile }: { profile: CollaboratorProfile }) {
  const { t } = useTranslation()
  // Level 1 reads "F1". A `parentName` of null gives the text for having no upline, while an empty
  // name would be shown as it is, since `??` replaces just null and undefined.
  const { level, commissionPercent, parentName, referralLink } = profile
  return (
    <>
      <Figures
        figures={[
          { label: t('collaborator.info.level'), value: `F${level}` },
          { label: t('collaborator.info.commission'), value: `${formatRate(commissionPercent)}%` },
          {
            label: t('collaborator.info.upline'),
            value: parentName ?? t('collaborator.info.noUpline'),
          },
        ]}
      />
      <div className="grid max-w-3xl gap-1.5">
        <p className="font-medium text-sm">{t('collaborator.info.referralLink')}</p>
        <CopyField link={referralLink} />
        <p className="text-muted-foreground text-xs">{t('collaborator.info.referralLinkHint')}</p>
      </div>
    </>
  )
}
