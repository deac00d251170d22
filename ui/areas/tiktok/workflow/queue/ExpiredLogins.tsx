/*
 * Gathers the accounts with an expired login into one alert, with their names in a row and a
 * single link to the page of accounts.
 */
import { TriangleAlert } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { Alert, AlertAction } from '../../../../kit/content/Alert'
import { Button } from '../../../../kit/controls/Button'
import { Link } from '../../../../kit/Link'
import { profileDisplayName } from '../../work/tiktokProfiles'
import { useTikTokWork } from '../../work/tiktokWork'

/** Names the accounts that can't post until the user has signed in again, and leads there. */
export function ExpiredLogins() {
  const { t } = useTranslation()
  const { profiles } = useTikTokWork()
  // This goes by the profiles and not by the queue, so an account is named here even if none of
  // its videos are waiting.
  const expired = profiles.filter(({ loginStatus }) => loginStatus === 'expired')
  if (expired.length === 0) return null
  // The status role has screen readers announce the alert without interrupting, and the icon is
  // hidden from them as the text says it all.
  return (
    <Alert variant="error" role="status" className="items-center py-1.5">
      <TriangleAlert aria-hidden className="row-span-2" />
      <p className="row-span-2">
        <strong className="font-medium">{expired.map(profileDisplayName).join(', ')}</strong>{' '}
        {t('tiktok.uploader.errors.TikTokLoginExpired')}
      </p>
      <AlertAction>
        <Button size="sm" variant="outline" render={<Link to="/tiktok-profiles" />}>
          {t('tiktok.profiles.login')}
        </Button>
      </AlertAction>
    </Alert>
  )
}
