import { useTranslation } from 'react-i18next'
import { CountedChip, TikTokProfileChip } from '../TikTokProfileChip'
import type { AccountQueueSummary } from './queueRows'

interface QueueAccountFilterProps {
  accounts: AccountQueueSummary[]
  /** Undefined while all accounts are shown. */
  selected: AccountQueueSummary | undefined
  onSelect(profileId: string | null): void
}

/** Narrows the queue to one of its accounts. Nothing where there is only one. */
export function QueueAccountFilter({ accounts, selected, onSelect }: QueueAccountFilterProps) {
  const { t } = useTranslation()
  if (accounts.length < 2) return null
  return (
    <div className="flex flex-wrap gap-1.5">
      <CountedChip
        name={t('tiktok.uploader.allAccounts')}
        active={!selected}
        videoCount={accounts.reduce((sum, { total }) => sum + total, 0)}
        onPress={() => onSelect(null)}
      />
      {accounts.map((account) => (
        <TikTokProfileChip
          key={account.profile.id}
          profile={account.profile}
          active={account === selected}
          videoCount={account.total}
          hasIssue={account.failed > 0}
          onSelect={onSelect}
        />
      ))}
    </div>
  )
}
