/*
 * Lets the user choose how a clip enters or leaves, and how long that takes. One component serves
 * both, as `slot` names the field of the clip that it reads and writes. A choice is written to the
 * document and then played on the clock; the slider for the length appears only once there is an
 * animation.
 */
import { useTranslation } from 'react-i18next'
import { clamp } from '../../../../common/arithmetic'
import type { EditorClip } from '../../../../common/editor'
import { TRANSITION_KINDS } from '../../../../common/editor/animations'
import { ChoiceGrid } from '../../../kit/controls/ChoiceGrid'
import { useWork } from '../../../project/work'
import { endOf } from '../document/clipTimes'
import { changeClip } from '../document/editorDocument'
import { editorWork } from '../work/editorWork'
import { ClipSlider } from './ClipSlider'

const SHORTEST_SEC = 0.1
const LONGEST_SEC = 2
const USUAL_SEC = 0.5
/** So much is shown of what is seen before it. */
const LEAD_SEC = 0.3
const HUNDREDTHS = { minimumFractionDigits: 2, maximumFractionDigits: 2 }

interface AnimationSlotPickerProps {
  clip: EditorClip
  /** How it enters, or leaves. */
  slot: 'transition' | 'exit'
  heading: string
}

export function AnimationSlotPicker({ clip, slot, heading }: AnimationSlotPickerProps) {
  const { t } = useTranslation()
  const { actions, clock } = useWork(editorWork)
  const animation = clip[slot]
  const longest = clamp(clip.durationSec, SHORTEST_SEC, LONGEST_SEC)
  // A stored length is cut to what the clip has room for: a clip of 0.3 seconds gets 0.3 instead
  // of the usual 0.5. The document itself changes only when the user picks something.
  const durationSec = Math.min(animation?.durationSec ?? USUAL_SEC, longest)
  return (
    <div className="grid gap-2">
      <span className="text-sm">{heading}</span>
      <ChoiceGrid
        label={heading}
        kinds={TRANSITION_KINDS}
        value={animation?.kind}
        textOf={(kind) => t(`videoEditor.transitionSection.${kind}`)}
        onSelect={(kind) => {
          // Another kind keeps the length, and no kind clears the slot.
          actions.edit(changeClip, clip.id, (own) => ({
            ...own,
            [slot]: kind && { kind, durationSec },
          }))
          if (!kind) return
          // An exit of 0.5 seconds on a clip that ends at 8 begins at 7.5, so 7.2 to 8 is shown.
          const from = slot === 'transition' ? clip.startSec : endOf(clip) - durationSec
          clock.show(from - LEAD_SEC, from + durationSec)
        }}
      />
      {animation && (
        <ClipSlider
          clip={clip}
          label={t('videoEditor.transitionSection.length')}
          min={SHORTEST_SEC}
          max={longest}
          step={0.05}
          format={HUNDREDTHS}
          unit="s"
          value={durationSec}
          change={(own, sec) => ({ ...own, [slot]: { ...animation, durationSec: sec } })}
        />
      )}
    </div>
  )
}
