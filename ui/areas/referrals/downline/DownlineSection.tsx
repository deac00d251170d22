import { useQuery } from '@tanstack/react-query'
import { UserPlus, Users } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import type { CollaboratorProfile } from '../../../../common/referrals'
import { LoadFailure } from '../../../kit/content/LoadFailure'
import { Section } from '../../../kit/content/Section'
import { Button } from '../../../kit/controls/Button'
import { ListTable } from '../parts/ListTable'
import { downlineQuery } from '../work/collaborators'
import { DownlineAddForm } from './DownlineAddForm'
import { DownlineRow } from './DownlineRow'
import { downlineMembers } from './downline'
import { PendingInvites } from './PendingInvites'

/** The collaborators below the user. Where the network ends, nobody can be added. */
export function DownlineSection({ profile }: { profile: CollaboratorProfile }) {
  const { t } = useTranslation()
  const [isAdding, setAdding] = useState<boolean>()
  const { canAddDownline, maxLevel, commissionPercent } = profile
  return (
    <Section
      title={t('collaborator.downline.title')}
      description={t('collaborator.downline.desc')}
      action={
        canAddDownline &&
        !isAdding && (
          <Button
            variant="outline"
            size="sm"
            autoFocus={isAdding === false} // the form is closed, and the keyboard goes on here
            onClick={() => setAdding(true)}
          >
            <UserPlus />
            {t('collaborator.downline.add')}
          </Button>
        )
      }
    >
      {isAdding && (
        <DownlineAddForm maxPercent={commissionPercent} onClose={() => setAdding(false)} />
      )}
      {!canAddDownline && (
        <p className="rounded-xl border bg-muted px-4 py-3 text-muted-foreground text-sm">
          {t('collaborator.downline.maxDepth', { max: maxLevel })}
        </p>
      )}
      <PendingInvites />
      <DownlineTable profile={profile} />
    </Section>
  )
}

function DownlineTable({ profile }: { profile: CollaboratorProfile }) {
  const { t } = useTranslation()
  const query = useQuery(downlineQuery(null))
  if (query.isError) return <LoadFailure query={query}>{query.error.message}</LoadFailure>
  return (
    <ListTable
      columns={[
        t('collaborator.downline.colMember'),
        t('collaborator.downline.colRate'),
        t('collaborator.downline.orders'),
        t('collaborator.downline.revenue'),
        t('collaborator.downline.myCommission'),
        t('collaborator.downline.colJoined'),
        t('collaborator.downline.colActions'),
      ]}
      rows={query.data && downlineMembers(query.data.nodes, profile)}
      empty={{ icon: <Users />, title: t('collaborator.downline.empty') }}
    >
      {(member) => <DownlineRow key={member.node.userId} {...member} />}
    </ListTable>
  )
}
