import { useQuery } from '@tanstack/react-query'
import { Users } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import type { CollaboratorProfile } from '../../../../common/referrals'
import { LoadFailure } from '../../../kit/content/LoadFailure'
import { ListTable } from '../parts/ListTable'
import { downlineQuery } from '../work/collaborators'
import { DownlineAddGate } from './DownlineAddGate'
import { DownlineRow } from './DownlineRow'
import { downlineMembers } from './downline'
import { PendingInvites } from './PendingInvites'

/** The collaborators below the user. */
export const DownlineSection = ({ profile }: { profile: CollaboratorProfile }) => (
  <>
    <DownlineAddGate profile={profile} />
    <PendingInvites />
    <DownlineTable profile={profile} />
  </>
)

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
