import { useTranslation } from 'react-i18next'
import en from '../../../../i18n/en.json'
import { useFileProblemText } from '../../../../media/fileProblems'
import { profileDisplayName, useTikTokProfiles } from '../../work/tiktokProfiles'
import type { UploadRow } from '../../work/tiktokState'
import { clockText } from './clockText'
import { isAccepted } from './queueRows'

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

type KnownCode = keyof typeof en.tiktok.uploader.errors
const isKnown = (code: string): code is KnownCode => code in en.tiktok.uploader.errors

/** What a row says, in a group of this day. */
export function useRowTexts(row: UploadRow, day: string) {
  const { t } = useTranslation()
  const problemText = useProblemText()
  const { profileId, profileLabel, status, appearsAt } = row
  const profile = useTikTokProfiles().find(({ id }) => id === profileId)
  const isLoggedInAgain = row.errorCode === 'TikTokLoginExpired' && profile?.loginStatus === 'ok'
  const isOff = status === 'failed' || status === 'cancelled'
  return {
    account: profile ? profileDisplayName(profile) : profileLabel,
    when:
      appearsAt && !isOff
        ? t('tiktok.uploader.appearsAt', { time: clockText(appearsAt, day) })
        : null,
    problem: isLoggedInAgain ? null : problemText(row),
    status: t(`tiktok.uploader.status.${isAccepted(row) ? 'accepted' : status}`),
    tone: TONES[status],
  }
}

function useProblemText() {
  const { t } = useTranslation()
  const fileProblemText = useFileProblemText()
  return ({ errorCode, errorReason }: UploadRow): string | null => {
    if (errorCode === null) return null
    const known = isKnown(errorCode) && t(`tiktok.uploader.errors.${errorCode}`)
    return (
      fileProblemText(errorReason ?? undefined) ?? (known || t('tiktok.uploader.status.failed'))
    )
  }
}
