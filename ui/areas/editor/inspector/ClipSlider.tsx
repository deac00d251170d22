import { useId } from 'react'
import type { EditorClip } from '../../../../common/editor'
import { SliderField, type SliderFieldProps } from '../../../kit/controls/SliderField'
import { useWork } from '../../../project/work'
import { changeClip } from '../document/editorDocument'
import { editorWork } from '../work/editorWork'

interface ClipSliderProps
  extends Omit<SliderFieldProps, 'id' | 'isRow' | 'onChange' | 'onRelease'> {
  clip: EditorClip
  /** Gets the clip as it was when the user took hold of the slider. */
  change(clip: EditorClip, value: number): EditorClip
}

/** Changes a clip while the user moves it, which is one step back in all. */
export function ClipSlider({ clip, change, ...field }: ClipSliderProps) {
  const { actions } = useWork(editorWork)
  const gesture = `${useId()} ${clip.id}`
  return (
    <SliderField
      isRow
      {...field}
      onChange={(value) =>
        actions.editLive(gesture, changeClip, clip.id, (own) => change(own, value))
      }
      onRelease={() => actions.endGesture(gesture)}
    />
  )
}
