/*
 * Shows the list of accounts once the TikTok runtime is ready, and until then a card from which
 * the browser can be installed or checked for again. The `Suspense` is needed because
 * `ProfilesPanel` waits for the accounts with `use`; having no fallback, it leaves that place
 * empty meanwhile.
 */
import { Suspense } from 'react'
import { useTranslation } from 'react-i18next'
import { HeaderContent } from '../../../kit/content/HeaderContent'
import { StandInNotice } from '../work/StandInNotice'
import { TikTokRuntimeCard } from '../work/TikTokRuntimeCard'
import { useTikTokRuntime } from '../work/tiktokRuntime'
import { ProfilesPanel } from './ProfilesPanel'

/** The TikTok accounts that the application may post to. */
export function TikTokProfilesPage() {
  const { t } = useTranslation()
  const { state, refresh, openInstall } = useTikTokRuntime()
  return (
    <HeaderContent title={t('tiktokProfiles.title')} description={t('tiktokProfiles.subtitle')}>
      <StandInNotice runtime={state} />
      {state.kind === 'ready' ? (
        <Suspense>
          <ProfilesPanel />
        </Suspense>
      ) : (
        <TikTokRuntimeCard state={state} onInstall={openInstall} onRecheck={refresh} />
      )}
    </HeaderContent>
  )
}
