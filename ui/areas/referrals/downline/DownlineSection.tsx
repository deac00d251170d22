/*
 * Puts together the view of the user's downline: the form for adding a member or the note on the
 * maximum depth, the pending invites, and the table of members. The invites and the table each
 * load through their own query and handle their own failure, so one can fail while the rest of the
 * section stays.
 */
import { useQuery } from '@tanstack/react-query'
import { UserPlus, Users } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import type { CollaboratorProfile } from '../../../../common/referrals'
import { LoadFailure } from '../../../kit/content/LoadFailure'
import { Section } from '../../../kit/content/Section'
import { Button } from '../../../kit/controls/Button'
import { ListTable } from '../parts/ListTable'
import { useFormInPlace } from '../parts/useFormInPlace'
import { downlineQuery } from '../work/collaborators'
import { DownlineAddForm } from './DownlineAddForm'
import { DownlineRow } from './DownlineRow'
import { downlineMembers } from './downline'
import { PendingInvites } from './PendingInvites'

/** The collaborators below the user. Where the network ends, nobody can be added. */
export function DownlineSection({ profile }: { profile: CollaboratorProfile }) {
  const { t } = useTranslation()
  // `opener` is spread onto the button as its props; the button is absent while the form is open.
  const { isOpen, close, opener } = useFormInPlace()
  const { canAddDownline, maxLevel, commissionPercent } = profile
  return (
    <Section
      title={t('collaborator.downline.title')}
      description={t('collaborator.downline.desc')}
      action={
        canAddDownline &&
        !isOpen && (
          <Button variant="outline" size="sm" {...opener}>
            <UserPlus />
            {t('collaborator.downline.add')}
          </Button>
        )
      }
    >
      {isOpen && <DownlineAddForm maxPercent={commissionPercent} onClose={close} />}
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

/**
 * `downlineMembers` flattens the nodes in tree order. For a user with 30, a member A with 20 and B
 * with 10 below A, the rows are A (depth 0, ceiling 30) and B (depth 1, ceiling 20). A node whose
 * parents don't lead up to the profile's `userId` gets no row. The seven columns must keep the
 * order of the cells in `DownlineRow`, whose error cell spans seven as well.
 */
function DownlineTable({ profile }: { profile: CollaboratorProfile }) {
  const { t } = useTranslation()
  const query = useQuery(downlineQuery(null))
  // A failed refetch sets this too, even with earlier data at hand, and the failure then takes the
  // table's place.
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
