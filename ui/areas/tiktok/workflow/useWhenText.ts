import { useTranslation } from 'react-i18next'
import { momentText } from '../work/clockText'
import type { Outlook } from '../work/tiktokState'

/** Says when the videos of a start appear; nothing where that is at once. */
export function useWhenText() {
  const { t } = useTranslation()
  return ({ from, to }: Outlook): string | undefined => {
    if (from === null || to === null) return undefined
    return from === to
      ? t('tiktok.uploader.outlook.one', { from: momentText(from) })
      : t('tiktok.uploader.outlook.many', { from: momentText(from), to: momentText(to, from) })
  }
}
