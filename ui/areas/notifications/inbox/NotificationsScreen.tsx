import { useTranslation } from 'react-i18next'
import { HeaderContent } from '../../../kit/content/HeaderContent'
import { MarkAllReadButton } from './MarkAllReadButton'
import { NotificationsList } from './NotificationsList'

/** What the online service has sent the user, the latest first. */
export function NotificationsScreen() {
  const { t } = useTranslation()
  return (
    <HeaderContent
      title={t('notifications.title')}
      description={t('notifications.subtitle')}
      extra={<MarkAllReadButton />}
      narrow
    >
      <NotificationsList />
    </HeaderContent>
  )
}
