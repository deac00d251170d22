import { useQuery } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { HeaderContent } from '../../../kit/content/HeaderContent'
import { LoadFailure } from '../../../kit/content/LoadFailure'
import { Section } from '../../../kit/content/Section'
import { DownlineSection } from '../downline/DownlineSection'
import { CommissionsSection } from '../earnings/CommissionsSection'
import { ReferralClaimForm } from '../link/ReferralClaimForm'
import { ReferralLinkCard } from '../link/ReferralLinkCard'
import { CollaboratorApplicationSection } from '../programme/CollaboratorApplicationSection'
import { CollaboratorProfileCard } from '../programme/CollaboratorProfileCard'
import { RefereesTable } from '../sales/RefereesTable'
import { ReferralSalesByMonth } from '../sales/ReferralSalesByMonth'
import { membershipQuery } from '../work/collaborators'
import { myReferralQuery } from '../work/referrals'

/** What the user earns by bringing others, and for collaborators their network and their money. */
export function ReferralsScreen() {
  const { t } = useTranslation()
  return (
    <HeaderContent title={t('referralsScreen.title')} description={t('referralsScreen.subtitle')}>
      <div className="grid max-w-6xl grid-cols-1 gap-8">
        <ReferralsPageBody />
      </div>
    </HeaderContent>
  )
}

function ReferralsPageBody() {
  const { t } = useTranslation()
  const referral = useQuery(myReferralQuery)
  const membership = useQuery(membershipQuery)
  const profile = membership.data
  return (
    <>
      <Section
        title={t('account.affiliateLabel')}
        description={t(profile ? 'referralsScreen.linkDesc' : 'referralsScreen.linkDescGuest')}
      >
        <ReferralLinkCard query={referral} />
      </Section>
      {referral.data?.hasReferrer === false && (
        <Section
          title={t('referralsScreen.claim.title')}
          description={t('referralsScreen.claim.desc')}
        >
          <ReferralClaimForm />
        </Section>
      )}
      {membership.isError && (
        <LoadFailure query={membership}>{t('referralsScreen.loadFailed')}</LoadFailure>
      )}
      {membership.isSuccess && profile === null && (
        <Section title={t('collaborator.apply.title')} description={t('collaborator.apply.desc')}>
          <CollaboratorApplicationSection />
        </Section>
      )}
      {profile && (
        <>
          <Section title={t('collaborator.info.title')} description={t('collaborator.info.desc')}>
            <CollaboratorProfileCard profile={profile} />
          </Section>
          <Section
            title={t('collaborator.downline.title')}
            description={t('collaborator.downline.desc')}
          >
            <DownlineSection profile={profile} />
          </Section>
          <Section
            title={t('collaborator.commissions.title')}
            description={t('collaborator.commissions.desc')}
          >
            <CommissionsSection />
          </Section>
        </>
      )}
      <Section
        title={t('referralsScreen.referees.title')}
        description={t('referralsScreen.referees.desc')}
      >
        <RefereesTable />
      </Section>
      <Section
        title={t('account.referral.purchasesTitle')}
        description={t('referralsScreen.salesDesc')}
      >
        <ReferralSalesByMonth />
      </Section>
    </>
  )
}
