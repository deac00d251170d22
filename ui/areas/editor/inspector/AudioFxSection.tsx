/*
 * Shows a toggle for each of three sound effects of a clip and writes every press back as one
 * edit. Nothing is held here: the pressed state is read from the clip in the props, so a toggle
 * changes its look only once the edited clip comes back.
 */
import { AudioWaveform, Mic, Music } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import type { EditorClip } from '../../../../common/editor'
import { Toggle } from '../../../kit/controls/Toggle'
import { useWork } from '../../../project/work'
import { changeClip } from '../document/editorDocument'
import { DEFAULT_AUDIO_FX } from '../presets/lookRecipes'
import { editorWork } from '../work/editorWork'
import { InspectorSection } from './InspectorSection'

/**
 * The keys are fields of audioFx and the last part of the label keys as well, so an effect needs
 * the same name in all three places.
 */
const ICONS = { denoise: AudioWaveform, enhance: Mic, duck: Music }

/** Makes a sound clearer, or quieter beside others. */
export function AudioFxSection({ clip }: { clip: EditorClip }) {
  const { t } = useTranslation()
  const { actions } = useWork(editorWork)
  // A clip without audioFx shows the defaults. The first press then stores the whole set, with the
  // defaults of the other two effects in it.
  const { id, audioFx = DEFAULT_AUDIO_FX } = clip
  return (
    <InspectorSection
      title={t('videoEditor.audioFxSection.title')}
      hint={t('videoEditor.audioFxSection.hint')}
    >
      <div className="flex flex-wrap gap-2">
        {(['denoise', 'enhance', 'duck'] as const).map((effect) => {
          const Icon = ICONS[effect]
          return (
            <Toggle
              key={effect}
              variant="outline"
              size="sm"
              pressed={audioFx[effect]}
              onPressedChange={(isOn) =>
                actions.edit(changeClip, id, (own) => ({
                  ...own,
                  audioFx: { ...audioFx, [effect]: isOn },
                }))
              }
            >
              <Icon />
              {t(`videoEditor.audioFxSection.${effect}`)}
            </Toggle>
          )
        })}
      </div>
    </InspectorSection>
  )
}
