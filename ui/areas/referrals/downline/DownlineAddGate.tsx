/*
 * Shows one of three things in the same place: a note on the maximum depth, the form, or the
 * button that opens it.
 */
import { UserPlus } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import type { CollaboratorProfile } from '../../../../common/referrals'
import { Button } from '../../../kit/controls/Button'
import { DownlineAddForm } from './DownlineAddForm'

/** Where the network ends, nobody can be added. */
export function DownlineAddGate({ profile }: { profile: CollaboratorProfile }) {
  const { t } = useTranslation()
  // The form exists only while this is true, so closing it drops what was typed.
  const [isAdding, setAdding] = useState(false)
  const { canAddDownline, maxLevel, commissionPercent } = profile
  // Comes before the look at `isAdding`, so a profile that no longer allows additions also takes
  // away an open form.
  if (!canAddDownline) {
    return (
      <p className="rounded-xl border bg-muted px-4 py-3 text-muted-foreground text-sm">
        {t('collaborator.downline.maxDepth', { max: maxLevel })}
      </p>
    )
  }
  if (isAdding) {
    return <DownlineAddForm maxPercent={commissionPercent} onClose={() => setAdding(false)} />
  }
  return (
    <Button
      variant="outline"
      size="sm"
      className="justify-self-start"
      onClick={() => setAdding(true)}
    >
      <UserPlus />
      {t('collaborator.downline.add')}
    </Button>
  )
}
