/*
 * Switches the chroma key of a clip on and off and, while it is on, offers its colour and two
 * sliders. Whether clip.chroma is there is the switch itself: off stores undefined. The two screen
 * colours and the switch are written with actions.edit, one edit a press, while the colour field
 * and the sliders send live edits under a gesture name that ends with endGesture. The key last
 * switched off is held in component state, not in the document, so it is gone once the section
 * unmounts.
 */
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import type { EditorClip } from '../../../../common/editor'
import { type ChromaKey, DEFAULT_CHROMA_KEY } from '../../../../common/editor/chroma'
import { ColorField } from '../../../kit/controls/ColorField'
import { PresetToggleGroup } from '../../../kit/controls/PresetToggleGroup'
import { ToggleGroup, ToggleGroupItem } from '../../../kit/controls/Toggle'
import { useWork } from '../../../project/work'
import { changeClip } from '../document/editorDocument'
import { editorWork } from '../work/editorWork'
import { ClipSlider } from './ClipSlider'
import { InspectorSection } from './InspectorSection'

/**
 * KeyFields puts the colour of the clip in lower case before it looks for a match, so '#0047FF'
 * here would never show as pressed.
 */
const SCREENS = { green: DEFAULT_CHROMA_KEY.color, blue: '#0047ff' }

const PERCENT = { style: 'percent' } as const
/**
 * Each key is the field of ChromaKey that its slider sets. The percent format changes only what is
 * shown: 0.02 reads as 2% and 0.6 as 60%.
 */
const SLIDERS = {
  similarity: { min: 0.02, max: 0.6, step: 0.01, format: PERCENT },
  blend: { min: 0, max: 0.3, step: 0.01, format: PERCENT },
}

/** Makes a colour transparent, such as that of a green screen. */
export function ChromaSection({ clip }: { clip: EditorClip }) {
  const { t } = useTranslation()
  const { actions } = useWork(editorWork)
  /** The key of this clip when it was switched off. */
  const [last, setLast] = useState({ clipId: '', key: DEFAULT_CHROMA_KEY })
  const { id, chroma } = clip
  const apply = (key: ChromaKey | undefined) =>
    actions.edit(changeClip, id, (own) => ({ ...own, chroma: key }))
  function toggle(isOn: boolean) {
    // Keeps the key before apply takes it away. The id goes with it because this component can
    // stay mounted while another clip is chosen.
    if (chroma) setLast({ clipId: id, key: chroma })
    // If clip A had a similarity of 0.3 when it was switched off, switching it on again brings 0.3
    // back. Clip B fails the comparison of ids and starts from the default. There is room for one
    // key, so switching B off makes A start from the default too.
    apply(isOn ? (last.clipId === id ? last.key : DEFAULT_CHROMA_KEY) : undefined)
  }
  return (
    <InspectorSection
      title={t('videoEditor.chromaSection.title')}
      hint={chroma && t('videoEditor.chromaSection.hint')}
    >
      <PresetToggleGroup
        aria-label={t('videoEditor.chromaSection.title')}
        value={chroma ? 'on' : 'off'}
        presets={(['on', 'off'] as const).map((value) => ({
          value,
          label: t(`videoEditor.chromaSection.${value}`),
        }))}
        onSelect={(value) => toggle(value === 'on')}
      />
      {chroma && <KeyFields clip={clip} chroma={chroma} onApply={apply} />}
    </InspectorSection>
  )
}

interface KeyFieldsProps {
  clip: EditorClip
  chroma: ChromaKey
  /**
   * Takes a whole key, so a caller that changes one part has to spread the rest.
   */
  onApply(key: ChromaKey): void
}

function KeyFields({ clip, chroma, onApply }: KeyFieldsProps) {
  const { t } = useTranslation()
  const { actions } = useWork(editorWork)
  // Live edits and endGesture must use the same name. The clip id in it keeps the gestures of two
  // clips apart.
  const picking = `chroma colour ${clip.id}`
  // An empty list from the toggle group applies nothing, so a key keeps its colour. A colour that
  // is neither screen leaves both items unpressed.
  return (
    <>
      <ToggleGroup
        aria-label={t('videoEditor.chromaSection.custom')}
        className="flex-wrap"
        value={[chroma.color.toLowerCase()]}
        onValueChange={([color]: string[]) => color && onApply({ ...chroma, color })}
      >
        {(['green', 'blue'] as const).map((screen) => (
          <ToggleGroupItem key={screen} value={SCREENS[screen]}>
            <span
              className="size-3 forced-color-adjust-none rounded-full"
              style={{ background: SCREENS[screen] }}
            />
            {t(`videoEditor.chromaSection.${screen}`)}
          </ToggleGroupItem>
        ))}
      </ToggleGroup>
      <ColorField
        label={t('videoEditor.chromaSection.custom')}
        value={chroma.color}
        onChange={(color) =>
          actions.editLive(picking, changeClip, clip.id, (own) => ({
            ...own,
            chroma: { ...chroma, color },
          }))
        }
        onLeave={() => actions.endGesture(picking)}
      />
      {(['similarity', 'blend'] as const).map((part) => (
        <ClipSlider
          key={part}
          clip={clip}
          label={t(`videoEditor.chromaSection.${part}`)}
          {...SLIDERS[part]}
          value={chroma[part]}
          change={(own, value) => ({ ...own, chroma: { ...chroma, [part]: value } })}
        />
      ))}
    </>
  )
}
