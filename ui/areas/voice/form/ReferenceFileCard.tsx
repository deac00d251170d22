import { Mic } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { FileDropZone } from '../../../kit/canvas/FileDropZone'
import { FileName } from '../../../kit/content/FileName'
import { Button } from '../../../kit/controls/Button'
import { baseName } from '../../../kit/format'
import { REF_AUDIO_EXTENSIONS, type ReferenceProbe } from '../work/recording/referenceClip'
import { AddTile } from './AddTile'
import { ReferencePreviewButton } from './ReferencePreviewButton'
import { ReferenceProbeBadge } from './ReferenceProbeBadge'

interface ReferenceFileCardProps {
  disabled: boolean
  probe: ReferenceProbe | null
  /** Without a path, the user is asked for a file. */
  onPickAudio(path?: string): void
}

/** The recording of a voice: a place for it while there is none, and then how it turned out. */
export function ReferenceFileCard({ disabled, probe, onPickAudio }: ReferenceFileCardProps) {
  const { t } = useTranslation()
  // The part that is used has a name that tells the user nothing.
  const pickedPath =
    probe?.status === 'error' ? probe.error.path : probe?.status === 'probing' && probe.path
  return (
    <FileDropZone
      extensions={REF_AUDIO_EXTENSIONS}
      disabled={disabled}
      onFiles={([path]) => onPickAudio(path)}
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
            <Button variant="outline" size="sm" disabled={disabled} onClick={() => onPickAudio()}>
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
          onClick={() => onPickAudio()}
        />
      )}
    </FileDropZone>
  )
}
