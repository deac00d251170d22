/*
 * Lets the user set the size, weight, alignment and colours of a text. The fields hold no state:
 * each shows its value from the spec and passes a change of one setting up, and the new look
 * arrives with the next spec. Rows share one layout for label and control, and the three colour
 * rows share one set of swatches, of which background and stroke can also be cleared to null.
 */
import { Ban, TextAlignCenter, TextAlignEnd, TextAlignStart } from 'lucide-react'
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import type { TextSpec } from '../../../common/editor'
import { PresetToggleGroup } from '../../kit/controls/PresetToggleGroup'
import { SliderField } from '../../kit/controls/SliderField'
import { ToggleGroup, ToggleGroupItem } from '../../kit/controls/Toggle'

type TextStyle = Pick<
  TextSpec,
  'fontSize' | 'fontWeight' | 'align' | 'color' | 'background' | 'stroke'
>

interface TextStyleFieldsProps {
  spec: TextStyle
  /** Gets the one setting that the user has changed; a slider tells every step. */
  onChange(change: Partial<TextStyle>): void
  /** The user has let go of the slider for the size. */
  onRelease?(): void
}

const FONT_WEIGHT_OPTIONS = [
  { labelKey: 'videoEditor.textPanel.weightRegular', value: 500 },
  { labelKey: 'videoEditor.textPanel.weightBold', value: 700 },
  { labelKey: 'videoEditor.textPanel.weightHeavy', value: 900 },
] as const

/**
 * Eight colours, which with the item for none make the nine columns that the grid of
 * ColorSwatchRow is divided into. Another number here needs another divisor there, and other gaps
 * in its 8px.
 */
const TEXT_COLOR_SWATCHES = [
  ...['#ffffff', '#000000', '#ffe14d', '#ff5470'],
  ...['#22d3ee', '#34d399', '#a78bfa', '#fb923c'],
]

/**
 * Each value also ends a translation key, so a new alignment needs its text under
 * autoThumbnail.freeform.align.
 */
const ALIGNMENTS = [
  { value: 'left', icon: TextAlignStart },
  { value: 'center', icon: TextAlignCenter },
  { value: 'right', icon: TextAlignEnd },
] as const

/** How a text on a video looks. */
export function TextStyleFields({ spec, onChange, onRelease }: TextStyleFieldsProps) {
  const { t } = useTranslation()
  const colors = {
    color: t('videoEditor.textPanel.color'),
    background: t('videoEditor.textPanel.background'),
    stroke: t('videoEditor.textPanel.stroke'),
  }
  // Each change holds a single key, so the owner has to merge it into the spec. Null is passed for
  // a cleared background or stroke; the text colour gets no onClear and so can't be cleared here.
  return (
    <>
      <SliderField
        isRow
        label={t('videoEditor.textPanel.fontSize')}
        min={24}
        max={220}
        step={2}
        value={spec.fontSize}
        onChange={(fontSize) => onChange({ fontSize })}
        onRelease={onRelease}
      />
      <StyleField label={t('videoEditor.textPanel.weight')}>
        <PresetToggleGroup
          aria-label={t('videoEditor.textPanel.weight')}
          value={spec.fontWeight}
          presets={FONT_WEIGHT_OPTIONS.map(({ labelKey, value }) => ({
            value,
            label: t(labelKey),
          }))}
          onSelect={(fontWeight) => onChange({ fontWeight })}
        />
      </StyleField>
      <StyleField label={t('videoEditor.textPanel.align')}>
        <PresetToggleGroup
          size="sm"
          aria-label={t('videoEditor.textPanel.align')}
          value={spec.align}
          presets={ALIGNMENTS.map((preset) => ({
            ...preset,
            label: t(`autoThumbnail.freeform.align.${preset.value}`),
          }))}
          onSelect={(align) => onChange({ align })}
        />
      </StyleField>
      <ColorSwatchRow
        label={colors.color}
        value={spec.color}
        onSelect={(color) => onChange({ color })}
      />
      <ColorSwatchRow
        label={colors.background}
        value={spec.background}
        onSelect={(background) => onChange({ background })}
        onClear={() => onChange({ background: null })}
      />
      <ColorSwatchRow
        label={colors.stroke}
        value={spec.stroke}
        onSelect={(stroke) => onChange({ stroke })}
        onClear={() => onChange({ stroke: null })}
      />
    </>
  )
}

/** Where both don't fit on one line, the control stands below its label. */
const StyleField = ({ label, children }: { label: string; children: ReactNode }) => (
  <div className="flex min-h-7 flex-wrap items-center justify-between gap-x-2 gap-y-1">
    <span className="text-sm">{label}</span>
    {children}
  </div>
)

interface ColorSwatchRowProps {
  label: string
  /** Null while there is none. */
  value: string | null
  onSelect(color: string): void
  /** Where it can also be left out. */
  onClear?(): void
}

/**
 * Stands for null among the toggle values, which are strings; it must differ from each swatch.
 */
const NONE = 'none'

/**
 * Shows the value as the one pressed item of a toggle group. A colour that is not among the
 * swatches leaves them all unpressed, and so does null where there is no onClear, since the item
 * for none is then not drawn.
 */
export function ColorSwatchRow({ label, value, onSelect, onClear }: ColorSwatchRowProps) {
  const { t } = useTranslation()
  return (
    <StyleField label={label}>
      <ToggleGroup
        aria-label={label}
        className="ms-auto grid w-[clamp(11.75rem,100%-5.5rem,14rem)] grid-flow-col auto-cols-[calc((100%-8px)/9)] justify-end gap-px"
        value={[value ?? NONE]}
        onValueChange={([color]: string[]) => {
          // The group gives a list of what is pressed. When it is empty, color is undefined and
          // neither callback runs, so the setting stays as it was.
          if (color === NONE) onClear?.()
          else if (color) onSelect(color)
        }}
      >
        {onClear && (
          <ToggleGroupItem
            className={SWATCH}
            value={NONE}
            aria-label={t('videoEditor.textPanel.none')}
          >
            <Ban />
          </ToggleGroupItem>
        )}
        {TEXT_COLOR_SWATCHES.map((color) => (
          <ToggleGroupItem key={color} className={SWATCH} value={color} aria-label={color}>
            <span
              className="size-full forced-color-adjust-none rounded-full border"
              style={{ background: color }}
            />
          </ToggleGroupItem>
        ))}
      </ToggleGroup>
    </StyleField>
  )
}

/**
 * Shared by the item for none and the colours, so that they keep one size. Pressed items get a
 * ring instead of a filled background, which would compete with the colour inside.
 */
const SWATCH =
  'aspect-square h-auto min-w-0 rounded-full p-0.5 data-pressed:bg-transparent data-pressed:ring-1 data-pressed:ring-primary sm:h-auto sm:min-w-0'
