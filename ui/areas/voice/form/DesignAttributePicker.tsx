/*
 * Builds one row of chips for each attribute in DESIGN_OPTIONS, so the rows and their options
 * follow that table. A row reports just its own option, and the picker merges it into a new copy
 * of the whole source.
 */
import type { ParseKeys } from 'i18next'
import { useId } from 'react'
import { useTranslation } from 'react-i18next'
import { DESIGN_OPTIONS, type DesignAttribute, type DesignSource } from '../work/voiceDesign'
import { Chips } from './Chips'

interface DesignAttributePickerProps {
  value: DesignSource
  disabled: boolean
  /**
   * Gets the full source, not just the changed attribute; the others keep their values.
   */
  onChange(value: DesignSource): void
}

export function DesignAttributePicker({ value, disabled, onChange }: DesignAttributePickerProps) {
  const { t } = useTranslation()
  return (
    <div className="grid gap-3">
      <p className="text-muted-foreground text-sm">{t('voice.design.pickHint')}</p>
      {(Object.keys(DESIGN_OPTIONS) as DesignAttribute[]).map((attribute) => (
        <CategoryRow
          key={attribute}
          attribute={attribute}
          value={value[attribute]}
          disabled={disabled}
          onChange={(option) => onChange({ ...value, [attribute]: option })}
        />
      ))}
    </div>
  )
}

interface CategoryRowProps {
  attribute: DesignAttribute
  /** Empty when none is chosen. */
  value: string
  disabled: boolean
  onChange(value: string): void
}

/**
 * Translates between the two ways of saying that nothing is chosen: an empty string in the source
 * becomes null for the chips, and clearing a chip sends an empty string back.
 */
function CategoryRow({ attribute, value, disabled, onChange }: CategoryRowProps) {
  const { t } = useTranslation()
  const id = useId()
  // The translation key is put together at run time, hence the cast. An option added to the table
  // needs a text under the same name.
  const options = Object.keys(DESIGN_OPTIONS[attribute]).map((option) => ({
    value: option,
    label: t(`voice.design.${attribute}.options.${option}` as ParseKeys),
  }))
  return (
    <div className="grid gap-1.5">
      <span id={id} className="font-medium text-sm">
        {t(`voice.design.${attribute}.label`)}
      </span>
      <Chips
        aria-labelledby={id}
        value={value || null}
        options={options}
        disabled={disabled}
        onSelect={onChange}
        onClear={() => onChange('')}
      />
    </div>
  )
}
