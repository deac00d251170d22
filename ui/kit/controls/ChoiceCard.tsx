/*
 * Offers the language and the theme as radio groups of large picture cards. Both groups turn a
 * list of options into cards, and the group hands the value of the card that is pressed to its
 * handler. The language is held by the caller, while the theme is read and switched through
 * useTheme.
 */
import { Radio } from '@base-ui/react/radio'
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { LANGUAGE_OPTIONS, type Language } from '../../i18n/i18n'
import { cn } from '../cn'
import { THEME_OPTIONS, useTheme } from '../theme'
import { LanguageFlag } from './LanguageFlag'
import { RadioGroup } from './RadioGroup'
import { ThemeSwatch } from './ThemeSwatch'

interface ChoiceCardProps {
  /**
   * The group compares this with its own value to mark the card as checked, and hands it on when
   * the card is chosen.
   */
  value: string
  /** The language of the label, where it isn't the page's. */
  lang?: string
  label: string
  /** The picture above the label. */
  children: ReactNode
}

/** A large option of a radio group, with a picture of what it brings. */
const ChoiceCard = ({ children, label, ...props }: ChoiceCardProps) => (
  <Radio.Root
    data-slot="choice-card"
    nativeButton
    render={<button type="button" />}
    className="focus-ring flex min-w-28 flex-col items-center gap-2.5 rounded-xl border border-input bg-card px-3 pt-4 pb-3 font-medium text-sm transition-colors hover:bg-accent/50 data-checked:border-primary data-checked:bg-primary/8 data-checked:inset-ring data-checked:inset-ring-primary"
    {...props}
  >
    {children}
    {label}
  </Radio.Root>
)

interface LanguageChoiceProps {
  selected: Language
  onSelect(language: Language): void
  className?: string
  'aria-labelledby': string
}

/**
 * What is left in `name` is the aria-labelledby that names the group. Each card carries its own
 * code as lang, so that a screen reader can pronounce a label in its language.
 */
export const LanguageChoice = ({ selected, onSelect, className, ...name }: LanguageChoiceProps) => (
  <RadioGroup
    value={selected}
    onValueChange={onSelect}
    className={cn('flex-row flex-wrap', className)}
    {...name}
  >
    {LANGUAGE_OPTIONS.map(({ code, label }) => (
      <ChoiceCard key={code} value={code} lang={code} label={label}>
        <LanguageFlag code={code} />
      </ChoiceCard>
    ))}
  </RadioGroup>
)

interface ThemeChoiceProps {
  className?: string
  'aria-labelledby': string
}

/**
 * Needs no value or handler from its parent.
 */
export function ThemeChoice({ className, ...name }: ThemeChoiceProps) {
  const { t } = useTranslation()
  const { theme, switchTheme } = useTheme()
  return (
    <RadioGroup
      value={theme}
      onValueChange={switchTheme}
      className={cn('flex-row flex-wrap', className)}
      {...name}
    >
      {THEME_OPTIONS.map(({ value, labelKey }) => (
        <ChoiceCard key={value} value={value} label={t(labelKey)}>
          <ThemeSwatch value={value} />
        </ChoiceCard>
      ))}
    </RadioGroup>
  )
}
