import { useNavigate } from '@tanstack/react-router'
import { UserPlus } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { EmptyState } from '../../../kit/content/Empty'

/** Leads to where the first account is connected. */
export function NoAccount() {
  const { t } = useTranslation()
  const navigate = useNavigate()
  return (
    <EmptyState
      className="md:py-12"
      icon={<UserPlus />}
      title={t('refactor.uploaderGate.title')}
      description={t('refactor.uploaderGate.description')}
      actionLabel={t('refactor.uploaderGate.cta')}
      onAction={() => navigate({ to: '/tiktok-profiles' })}
    />
  )
}
