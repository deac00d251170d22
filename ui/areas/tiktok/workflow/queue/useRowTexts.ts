/*
 * Turns a row of the queue into the texts and the tone it is shown with. Account, time, problem
 * and status are worked out independently, from the row and from the current state of its profile.
 */
import { useTranslation } from 'react-i18next'
import { clockText } from '../../work/clockText'
import { failureText } from '../../work/failures'
import { profileDisplayName, useTikTokProfiles } from '../../work/tiktokProfiles'
import type { UploadRow } from '../../work/tiktokState'

/**
 * `satisfies` makes a status without a tone a type error, yet keeps the literal tones for callers.
 */
const TONES = {
  completed: 'success',
  failed: 'danger',
  cancelled: 'neutral',
  scheduled: 'neutral',
  queued: 'neutral',
  launching: 'progress',
  uploading: 'progress',
  posting: 'progress',
} as const satisfies Record<UploadRow['status'], string>

/** What a row says, in a group of this day. */
export function useRowTexts(row: UploadRow, day: string) {
  const { t } = useTranslation()
  const { profileId, profileLabel, status, appearsAt, errorCode, errorReason } = row
  const profile = useTikTokProfiles().find(({ id }) => id === profileId)
  // An expired sign-in is no longer worth telling once the account's profile is signed in again,
  // though the row still carries the code.
  const isLoggedInAgain = errorCode === 'TikTokLoginExpired' && profile?.loginStatus === 'ok'
  // Such a row won't appear at its planned time, so this also hides `when`.
  const isOff = status === 'failed' || status === 'cancelled'
  const hasProblem = isOff && errorCode !== null && !isLoggedInAgain // what waits is told above the list
  return {
    account: profile ? profileDisplayName(profile) : profileLabel,
    when:
      appearsAt && !isOff
        ? t('tiktok.uploader.appearsAt', { time: clockText(appearsAt, day) })
        : null,
    problem: hasProblem ? failureText(t, errorCode, errorReason) : null,
    status: t(`tiktok.uploader.status.${row.isAccepted ? 'accepted' : status}`),
    tone: TONES[status],
  }
}
