/*
 * Shows an account's login status as a badge whose tone and translated label both follow from the
 * same status value.
 */
import { useTranslation } from 'react-i18next'
import { StatusBadge } from '../../../kit/controls/StatusBadge'
import type { TikTokProfile } from './tiktokProfiles'

/**
 * 'never' and 'unknown' share a tone, so only the label tells them apart.
 */
const TONES = { ok: 'success', expired: 'danger', never: 'neutral', unknown: 'neutral' } as const

/** Whether an account is signed in. */
export const LoginBadge = ({ status }: { status: TikTokProfile['loginStatus'] }) => (
  <StatusBadge
    tone={TONES[status]}
    label={useTranslation().t(`tiktok.profiles.status.${status}`)}
  />
)
