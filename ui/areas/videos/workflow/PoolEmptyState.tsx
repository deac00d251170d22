/*
 * Fills the place of a list in an empty pool with an invitation to add files. A video pool is
 * always needed, so its warning depends just on whether the user has tried to make videos. An
 * audio pool is optional until some other audio pool has a file, and until then it offers the way
 * to the voice workflow instead of a warning.
 */
import { useAtom } from '@xstate/store-react'
import { useTranslation } from 'react-i18next'
import { isVideoPoolKey, type PoolKey } from '../../../../common/videos'
import { CanvasEmptyHint } from '../../../kit/canvas/nodeParts'
import { Link } from '../../../kit/Link'
import { useHasRoute } from '../../../kit/layout/useHasRoute'
import { hasAnyAudio } from './limitReason'
import { useMediaPool, useVideoWorkflow } from './videoWorkflow'
import { useVideoWorkflowTexts } from './videoWorkflowTexts'

const VOICE_WORKFLOW = '/projects/$projectId/voice-workflow'

interface PoolEmptyStateProps {
  poolKey: PoolKey
  onPress(): void
}

/** Invites the user to fill a pool. It warns once they wanted videos without what belongs here. */
export function PoolEmptyState({ poolKey, onPress }: PoolEmptyStateProps) {
  const { t } = useTranslation()
  const texts = useVideoWorkflowTexts()
  // Subscribes to the atom, so the look changes as soon as OutputNode sets it or a reset clears
  // it.
  const hasTried = useAtom(useVideoWorkflow().hasTried)
  // This pool is empty itself, so audio found here lies in the pool of another section.
  const isVoiceIncomplete = useMediaPool(({ pools }) => hasAnyAudio(pools))
  const title = texts.invite[poolKey]
  if (isVideoPoolKey(poolKey)) {
    const hint = hasTried ? t('workflow.emptyVideo') : t('workflow.emptyVideoHint')
    return <CanvasEmptyHint title={title} hint={hint} missing={hasTried} onPress={onPress} />
  }
  return (
    <CanvasEmptyHint
      title={title}
      hint={t(isVoiceIncomplete ? 'workflow.voiceIncomplete' : 'workflow.emptyAudio')}
      missing={isVoiceIncomplete && hasTried}
      onPress={onPress}
    >
      {!isVoiceIncomplete && <VoiceWorkflowLink />}
    </CanvasEmptyHint>
  )
}

function VoiceWorkflowLink() {
  const { t } = useTranslation()
  const hasRoute = useHasRoute()
  const { id } = useVideoWorkflow()
  // Without that route the whole sentence goes, as its prefix and suffix make no sense without the
  // link.
  if (!hasRoute(VOICE_WORKFLOW)) return null
  return (
    <p className="relative text-muted-foreground text-xs">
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
  )
}
