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
import { Standing } from '../programme/Standing'
import { RefereesSection } from '../sales/RefereesSection'
import { SalesSection } from '../sales/SalesSection'
import { applicationQuery, membershipQuery } from '../work/collaborators'
import { myReferralQuery } from '../work/referrals'

/** What the user earns by bringing others, and for collaborators their network and their money. */
export function ReferralsScreen() {
  const { t } = useTranslation()
  return (
    <HeaderContent
      title={t('referralsScreen.title')}
      description={t('referralsScreen.subtitle')}
      narrow
    >
      <div className="@container grid grid-cols-1 gap-4">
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
  // A null profile is an answer, meaning no collaborator; undefined means nothing has loaded.
  // Checking `isSuccess` too keeps a failed membership from being taken for a guest's, which would
  // offer the programme to someone who may be in it already.
  const isGuest = membership.isSuccess && profile === null
  // Asked just for guests, so collaborators cause no such request. Until the answer is in,
  // `canApply` is undefined and the link is not yet the main thing on the page.
  const application = useQuery({ ...applicationQuery, enabled: isGuest })
  // Who can still join the programme does that first.
  const isSharing = isGuest ? application.data?.canApply === false : !membership.isPending
  // Compared with `false` so that the claim form stays away while the referral is loading or has
  // failed, when the value is undefined. With the form, the link takes two of the three columns;
  // without it, the full width.
  const canClaim = referral.data?.hasReferrer === false
  return (
    <>
      <div className="grid @4xl:grid-cols-3 grid-cols-1 gap-4">
        <Section
          title={t('account.affiliateLabel')}
          description={t(profile ? 'referralsScreen.linkDesc' : 'referralsScreen.linkDescGuest')}
          className={canClaim ? '@4xl:col-span-2' : 'col-span-full'}
        >
          <ReferralLinkCard query={referral} isMain={isSharing} />
        </Section>
        {canClaim && (
          <Section
            title={t('referralsScreen.claim.title')}
            description={t('referralsScreen.claim.desc')}
          >
            <ReferralClaimForm />
          </Section>
        )}
      </div>
      {membership.isError && (
        <LoadFailure query={membership}>{t('referralsScreen.loadFailed')}</LoadFailure>
      )}
      {isGuest && <CollaboratorApplicationSection />}
      {profile && (
        <>
          <Standing profile={profile} />
          <DownlineSection profile={profile} />
          <Section
            title={t('collaborator.commissions.title')}
            description={t('collaborator.commissions.desc')}
          >
            <CommissionsSection />
          </Section>
        </>
      )}
      <RefereesSection />
      <SalesSection />
    </>
  )
}
