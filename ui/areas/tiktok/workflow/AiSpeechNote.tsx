/*
 * Names the videos of the chosen draft that have an AI voice, and offers to declare all of its
 * videos when just some are declared. It shows nothing when no video has such a voice. The button
 * sets the aiGenerated setting of the whole draft.
 */
import { useTranslation } from 'react-i18next'
import { baseName } from '../../../kit/format'
import { isDeclared } from '../work/composeDraft'
import { useTikTokWork } from '../work/tiktokWork'
import { useActiveDraft } from './useActiveDraft'

/** Says which videos have a voice made by AI, and whether these alone are declared. */
export function AiSpeechNote() {
  const { t } = useTranslation()
  const { actions } = useTikTokWork()
  const { profileId, videos, settings } = useActiveDraft()
  const speaking = videos.filter(({ hasAiSpeech }) => hasAiSpeech)
  if (speaking.length === 0) return null
  const declared = speaking.filter((video) => isDeclared(settings, video))
  // With three speaking videos of which two are declared, those two are named and counted. If none
  // is declared, all three are.
  const named = declared.length > 0 ? declared : speaking
  const names = named.map(({ path }) => baseName(path)).join(', ')
  // Videos without an AI voice count here too: one declared out of three brings the offer, none or
  // all three do not.
  const areOthersNot = declared.length > 0 && videos.some((video) => !isDeclared(settings, video))
  return (
    <>
      <p
        className="col-span-2 line-clamp-2 low-canvas:line-clamp-1 text-muted-foreground text-xs"
        title={names}
      >
        {t('tiktok.uploader.settings.aiSpeech', { count: named.length, names })}
      </p>
      {areOthersNot && (
        <p className="-mt-1 col-span-2 text-muted-foreground text-xs">
          {t('tiktok.uploader.settings.aiSpeechOnly')}{' '}
          <button
            type="button"
            className="focus-ring rounded-sm underline underline-offset-2 hover:text-foreground"
            onClick={() => actions.setSettings(profileId, { aiGenerated: true })}
          >
            {t('tiktok.uploader.settings.aiForAll')}
          </button>
        </p>
      )}
    </>
  )
}
