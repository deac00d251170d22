/*
 * Takes a recording by drop or by file dialog and shows its state. Both ways end in the same
 * action, with a path for a drop and without one for the dialog. The whole area accepts drops,
 * whether it shows the empty tile or the card, so a recording can be replaced without removing it
 * first.
 */
import { Mic } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { FileDropZone } from '../../../kit/canvas/FileDropZone'
import { FileName } from '../../../kit/content/FileName'
import { Button } from '../../../kit/controls/Button'
import { baseName } from '../../../kit/format'
import { REF_AUDIO_EXTENSIONS } from '../work/recording/referenceClip'
import { useVoiceFlow } from '../work/voiceFlow'
import { AddTile } from './AddTile'
import { ReferencePreviewButton } from './ReferencePreviewButton'
import { ReferenceProbeBadge } from './ReferenceProbeBadge'

/** The recording of a voice: a place for it while there is none, and then how it turned out. */
export function ReferenceFileCard() {
  const { t } = useTranslation()
  const { state, actions } = useVoiceFlow()
  // The lock covers the drop zone and both browse controls, but not the preview, which changes
  // nothing.
  const { recording, isLocked: disabled } = state
  // Present once there is a recording, whatever the outcome, so a failed one still shows the card
  // with its badge and a way to pick another.
  const probe = recording?.probe
  // Wrapped so that the click event isn't passed on as the path.
  const browse = () => actions.handlePickAudio()
  // The part that is used has a name that tells the user nothing.
  const pickedPath = probe?.status !== 'ok' && recording?.path
  // When several files are dropped, the first is taken and the rest are ignored.
  return (
    <FileDropZone
      takes="recording"
      extensions={REF_AUDIO_EXTENSIONS}
      disabled={disabled}
      onFiles={([path]) => actions.handlePickAudio(path)}
    >
      {probe ? (
        <div className="grid gap-3 rounded-xl border p-3">
          <div className="flex flex-wrap items-center justify-between gap-2">
            <span className="font-medium text-sm">{t('voice.clone.refAudio')}</span>
            <ReferenceProbeBadge probe={probe} />
          </div>
          {pickedPath && (
            <FileName className="text-muted-foreground text-sm">{baseName(pickedPath)}</FileName>
          )}
          <div className="flex flex-wrap gap-2">
            {probe.status === 'ok' && <ReferencePreviewButton path={probe.info.path} />}
            <Button variant="outline" size="sm" disabled={disabled} onClick={browse}>
              {t('voice.clone.browse')}
            </Button>
          </div>
        </div>
      ) : (
        <AddTile
          icon={Mic}
          title={t('voice.clone.pickRefAudio')}
          hint={t('voice.clone.refAudioHint')}
          disabled={disabled}
          className="py-6"
          onClick={browse}
        />
      )}
    </FileDropZone>
  )
}
