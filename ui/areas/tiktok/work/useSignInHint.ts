import { useTranslation } from 'react-i18next'
import { useTikTokRuntime } from './tiktokRuntime'

/** Where a sign-in that has begun goes on. */
export function useSignInHint(): string {
  const { t } = useTranslation()
  const { state } = useTikTokRuntime()
  const hasDisplay = state.kind === 'ready' && state.status.hasDisplay
  return t(hasDisplay ? 'tiktok.profiles.addHint' : 'tiktok.profiles.addHintNoDisplay')
}
