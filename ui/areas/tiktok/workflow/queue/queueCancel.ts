import type { TFunction } from 'i18next'

/** What the user wants to cancel, before they have agreed. */
export interface QueueCancelRequest {
  kind: 'video' | 'day' | 'account'
  ids: string[]
  /** Of the video, the day or the account. */
  name: string
  /** How many others of that day TikTok has already. */
  accepted?: number
}

export function queueCancelTexts(request: QueueCancelRequest, t: TFunction) {
  const { kind, ids, name, accepted = 0 } = request
  const count = ids.length
  switch (kind) {
    case 'day':
      return {
        title: t('tiktok.uploader.cancelDayTitle', { day: name }),
        description: [
          t('tiktok.uploader.cancelDayDesc', { count }),
          accepted > 0 && t('tiktok.uploader.cancelDayAccepted', { count: accepted }),
        ]
          .filter(Boolean)
          .join(' '),
        action: t('tiktok.uploader.cancelDay'),
      }
    case 'account':
      return {
        title: t('tiktok.uploader.cancelAccountTitle', { name }),
        description: t('tiktok.uploader.cancelAccountDesc', { count }),
        action: t('tiktok.uploader.cancelAccountRest'),
      }
    case 'video':
      return {
        title: t('tiktok.uploader.cancelOneTitle'),
        description: t('tiktok.uploader.cancelOneDesc', { name }),
        action: t('tiktok.uploader.cancelOne'),
      }
  }
}
