import { useTranslation } from 'react-i18next'
import { CountedChip, ProfileChipGroup, TikTokProfileChip } from '../TikTokProfileChip'
import type { AccountQueueSummary } from './queueRows'

export const ALL = '*'

interface QueueAccountFilterProps {
  accounts: AccountQueueSummary[]
  /** Undefined while all accounts are shown. */
  selected: AccountQueueSummary | undefined
  /** Gets the id of a profile, or `ALL`. */
  onSelect(profileId: string): void
}

/** Narrows the queue to one of its accounts. Nothing where there is only one. */
export function QueueAccountFilter({ accounts, selected, onSelect }: QueueAccountFilterProps) {
  const { t } = useTranslation()
  if (accounts.length < 2) return null
  return (
    <ProfileChipGroup value={selected?.profile.id ?? ALL} onSelect={onSelect}>
      <CountedChip
        value={ALL}
        name={t('tiktok.uploader.allAccounts')}
        videoCount={accounts.reduce((sum, { total }) => sum + total, 0)}
      />
      {accounts.map((account) => (
        <TikTokProfileChip
          key={account.profile.id}
          profile={account.profile}
          videoCount={account.total}
          hasIssue={account.failed > 0}
        />
      ))}
    </ProfileChipGroup>
  )
}
