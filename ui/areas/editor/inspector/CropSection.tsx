/*
 * Offers a slider for each side of a picture that sets how much of that side is cut away. The clip
 * stores a crop but the sliders work with insets, so cropToInsets turns it into what is shown and
 * insetsToCrop turns a change back. Each change passes on all four insets with one replaced, since
 * a crop is built from the four together.
 */
import { useTranslation } from 'react-i18next'
import type { EditorClip } from '../../../../common/editor'
import {
  cropToInsets,
  FULL_CROP,
  insetsToCrop,
  isFullCrop,
  MOST_CROPPED,
} from '../../../../common/editor/crop'
import { useWork } from '../../../project/work'
import { changeClip } from '../document/editorDocument'
import { editorWork } from '../work/editorWork'
import { ClipSlider } from './ClipSlider'
import { InspectorSection } from './InspectorSection'

const SIDES = ['left', 'right', 'top', 'bottom'] as const

/** Takes the edges of a picture away. */
export function CropSection({ clip }: { clip: EditorClip }) {
  const { t } = useTranslation()
  const { actions } = useWork(editorWork)
  const { id, crop = FULL_CROP } = clip
  // Removes the field instead of storing FULL_CROP. Both show the same here, because a missing
  // crop falls back to FULL_CROP.
  const uncrop = () => actions.edit(changeClip, id, (own) => ({ ...own, crop: undefined }))
  return (
    <InspectorSection
      title={t('videoEditor.cropSection.title')}
      hint={t('videoEditor.cropSection.hint')}
      onReset={isFullCrop(crop) ? null : uncrop}
    >
      {SIDES.map((side) => (
        <ClipSlider
          key={side}
          clip={clip}
          label={t(`videoEditor.cropSection.${side}`)}
          min={0}
          max={MOST_CROPPED}
          step={0.01}
          format={{ style: 'percent' }}
          value={cropToInsets(crop)[side]}
          change={(own, inset) => ({
            ...own,
            crop: insetsToCrop({ ...cropToInsets(own.crop ?? FULL_CROP), [side]: inset }),
          })}
        />
      ))}
    </InspectorSection>
  )
}
