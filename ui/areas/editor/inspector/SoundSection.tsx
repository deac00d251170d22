/*
 * Sets a clip's volume, mutes it, and offers to detach its sound where the document allows that.
 * The volume is a share from 0 to 1 that is shown as a percentage, so 0.35 reads as 35%. Being
 * muted is read from a field of its own, `silent`, and not from a volume of 0.
 */
import { AudioLines, VolumeX } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import type { EditorClip } from '../../../../common/editor'
import { Button } from '../../../kit/controls/Button'
import { Toggle } from '../../../kit/controls/Toggle'
import { useWork } from '../../../project/work'
import { canDetachAudioClip, detachAudio, toggleClipSilent } from '../document/assetClips'
import { editorWork, useEditorDocument } from '../work/editorWork'
import { ClipSlider } from './ClipSlider'
import { InspectorSection } from './InspectorSection'

/** How loud a clip is. */
export function SoundSection({ clip }: { clip: EditorClip }) {
  const { t } = useTranslation()
  // The mute toggle passes on just the clip's id and leaves the switching to `toggleClipSilent`. A
  // clip without the flag counts as not silent, both for the pressed state and for the label.
  const { actions } = useWork(editorWork)
  // Worked out from the document as well as the clip, so the button can come or go after edits to
  // other clips.
  const canDetach = useEditorDocument((document) => canDetachAudioClip(document, clip))
  return (
    <InspectorSection title={t('videoEditor.inspector.sound')}>
      <ClipSlider
        clip={clip}
        label={t('videoEditor.inspector.volume')}
        min={0}
        max={1}
        step={0.01}
        format={{ style: 'percent' }}
        value={clip.volume}
        change={(own, volume) => ({ ...own, volume })}
      />
      <div className="flex flex-wrap gap-2">
        <Toggle
          variant="outline"
          size="sm"
          pressed={clip.silent ?? false}
          onPressedChange={() => actions.edit(toggleClipSilent, clip.id)}
        >
          <VolumeX />
          {t(`videoEditor.soundActions.${clip.silent ? 'unmute' : 'mute'}`)}
        </Toggle>
        {canDetach && (
          <Button variant="outline" size="sm" onClick={() => actions.edit(detachAudio, clip.id)}>
            <AudioLines />
            {t('videoEditor.soundActions.detach')}
          </Button>
        )}
      </div>
    </InspectorSection>
  )
}
