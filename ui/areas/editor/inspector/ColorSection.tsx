/*
 * Shows four sliders and a set of presets for the colour grade of a clip. A slider changes one
 * part of the grade with live edits, while a preset or the reset replaces the whole grade in one
 * edit. The preset in use is not stored: it is found by comparing the grade with each preset, so
 * sliders that happen to reach the values of a preset make it show as pressed.
 */
import { useTranslation } from 'react-i18next'
import type { EditorClip } from '../../../../common/editor'
import { type ColorGrade, isNeutralGrade, NEUTRAL_GRADE } from '../../../../common/editor/looks'
import { IN_COLUMNS } from '../../../kit/controls/ChoiceGrid'
import { PresetToggleGroup } from '../../../kit/controls/PresetToggleGroup'
import { useWork } from '../../../project/work'
import { changeClip } from '../document/editorDocument'
import { COLOR_GRADE_PRESETS } from '../presets/colorGrades'
import { editorWork } from '../work/editorWork'
import { ClipSlider } from './ClipSlider'
import { InspectorSection } from './InspectorSection'

const PERCENT = { style: 'percent' } as const
/**
 * Warmth goes both ways from zero, so its sign is shown: 0.25 reads as +25%, and 0 as 0% without a
 * sign.
 */
const SIGNED = { style: 'percent', signDisplay: 'exceptZero' } as const

const SLIDERS = {
  brightness: { min: 0.2, max: 2, format: PERCENT },
  contrast: { min: 0.2, max: 2, format: PERCENT },
  saturation: { min: 0, max: 2, format: PERCENT },
  warmth: { min: -1, max: 1, format: SIGNED },
}

/**
 * The order of SLIDERS is the order on the screen. Only these parts are compared in isSame, so a
 * part without a slider would not tell two grades apart.
 */
const PARTS = Object.keys(SLIDERS) as (keyof ColorGrade)[]
const PRESETS = Object.keys(COLOR_GRADE_PRESETS) as (keyof typeof COLOR_GRADE_PRESETS)[]

/**
 * Compares without tolerance: a brightness of 1.01 no longer matches a preset that has 1.
 */
const isSame = (one: ColorGrade, other: ColorGrade) =>
  PARTS.every((part) => one[part] === other[part])

/** How bright and how colourful a picture is. */
export function ColorSection({ clip }: { clip: EditorClip }) {
  const { t } = useTranslation()
  const { actions } = useWork(editorWork)
  // A clip without a colour counts as neutral. Resetting stores NEUTRAL_GRADE instead of removing
  // the field.
  const { id, color: grade = NEUTRAL_GRADE } = clip
  const apply = (color: ColorGrade) => actions.edit(changeClip, id, (own) => ({ ...own, color }))
  return (
    <InspectorSection
      title={t('videoEditor.colorSection.title')}
      onReset={isNeutralGrade(grade) ? null : () => apply(NEUTRAL_GRADE)}
    >
      {PARTS.map((part) => (
        <ClipSlider
          key={part}
          clip={clip}
          label={t(`videoEditor.colorSection.${part}`)}
          {...SLIDERS[part]}
          step={0.01}
          value={grade[part]}
          change={(own, value) => ({
            ...own,
            color: { ...(own.color ?? NEUTRAL_GRADE), [part]: value },
          })}
        />
      ))}
      <PresetToggleGroup
        aria-label={t('videoEditor.colorSection.title')}
        className={IN_COLUMNS}
        value={PRESETS.find((preset) => isSame(grade, COLOR_GRADE_PRESETS[preset])) ?? null}
        presets={PRESETS.map((preset) => ({
          value: preset,
          label: t(`videoEditor.colorSection.${preset}`),
        }))}
        onSelect={(preset) => apply(COLOR_GRADE_PRESETS[preset])}
      />
    </InspectorSection>
  )
}
