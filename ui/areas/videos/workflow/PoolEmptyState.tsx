import { Link } from '@tanstack/react-router'
import { useTranslation } from 'react-i18next'
import { CanvasEmptyHint } from '../../../kit/canvas/nodeParts'
import { useHasRoute } from '../../../kit/layout/useHasRoute'
import type { MediaKind } from '../../../media/mediaFiles'
import { hasAnyAudio } from '../limitReason'
import { useMediaPool, useVideoWorkflow } from './videoWorkflow'

const VOICE_WORKFLOW = '/projects/$projectId/voice-workflow'

/** Says what an empty pool needs, if anything. */
export function PoolEmptyState({ type }: { type: MediaKind }) {
  const { t } = useTranslation()
  const isVoiceIncomplete = useMediaPool(({ pools }) => hasAnyAudio(pools))
  if (type === 'video') {
    const hint = `${t('workflow.dropHere')}. ${t('workflow.emptyVideoHint')}`
    return <CanvasEmptyHint title={t('workflow.emptyVideo')} hint={hint} />
  }
  if (isVoiceIncomplete) return <CanvasEmptyHint title={t('workflow.voiceIncomplete')} />
  return <OptionalAudio />
}

function OptionalAudio() {
  const { t } = useTranslation()
  const hasRoute = useHasRoute()
  const { id } = useVideoWorkflow()
  return (
    <div className="flex size-full flex-col items-center justify-center gap-1.5 p-6 text-center text-muted-foreground text-xs">
      <p className="font-medium text-sm">{t('workflow.emptyAudio')}</p>
      {hasRoute(VOICE_WORKFLOW) && (
        <p>
          {t('workflow.emptyAudioHintPrefix')}{' '}
          <Link
            to={VOICE_WORKFLOW}
            params={{ projectId: id }}
            className="text-primary underline underline-offset-4"
          >
            {t('tools.voiceWorkflow.name')}
          </Link>{' '}
          {t('workflow.emptyAudioHintSuffix')}
        </p>
      )}
      <p>{t('workflow.emptyAudioDurationHint')}</p>
    </div>
  )
}
