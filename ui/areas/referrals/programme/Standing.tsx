/*
 * Lays out a collaborator's level, commission rate and upline as a card each. The cards stand in
 * one column until the surrounding container, not the window, is wide enough for three.
 */
import { useTranslation } from 'react-i18next'
import type { CollaboratorProfile } from '../../../../common/referrals'
import { Card } from '../../../kit/controls/Card'
import { formatRate } from '../../../kit/format'
import { Figure } from '../parts/Figures'

/** Where the user stands in the programme. */
export function Standing({ profile }: { profile: CollaboratorProfile }) {
  const { t } = useTranslation()
  const { level, commissionPercent, parentName } = profile
  // The labels also serve as React keys below, so the three translations must differ from each
  // other in each language.
  const figures = [
    { label: t('collaborator.info.level'), value: `F${level}` },
    { label: t('collaborator.info.commission'), value: `${formatRate(commissionPercent)}%` },
    { label: t('collaborator.info.upline'), value: parentName ?? t('collaborator.info.noUpline') },
  ]
  return (
    <div className="grid @xl:grid-cols-3 grid-cols-1 gap-4">
      {figures.map((figure) => (
        <Card key={figure.label} className="px-5 py-4">
          <Figure {...figure} />
        </Card>
      ))}
    </div>
  )
}
