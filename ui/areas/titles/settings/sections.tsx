/*
 * Holds the building blocks that the settings panels of the templates share: a titled section with
 * an optional reset, and sections for colours, a picture, the position and the timing. They take
 * their values from props and report changes upwards; only the picture section keeps state, for
 * its error message. The other sections are all built on `SettingsSection`, which gives them the
 * same heading and spacing.
 */
import { ImagePlus, RotateCcw } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { describeError, logError } from '../../../client/logging'
import { Button } from '../../../kit/controls/Button'
import { ColorField } from '../../../kit/controls/ColorField'
import { PresetToggleGroup } from '../../../kit/controls/PresetToggleGroup'
import { importImageFile, pickImageFile } from '../panels/importImage'
import { TimingFields } from '../panels/TimingFields'
import { TITLE_POSITIONS, type TitlePosition } from '../templates/titlePosition'

// What the settings of templates are made of.

export interface SettingsProps<Config> {
  config: Config
  /**
   * Takes only the fields that change. They are merged one level deep, so a nested object such as
   * `colors` must be handed over whole.
   */
  onChange(changes: Partial<Config>): void
}

/**
 * Number format for sliders whose value is a fraction: 0.35 reads as 35%.
 */
export const PERCENT = { style: 'percent' } as const

interface SettingsSectionProps {
  title: string
  /** Takes what is in it back to what the template had. */
  onReset?(): void
  children: ReactNode
}

/**
 * The reset button appears only when `onReset` is given. The heading row has a minimum height, so
 * that sections with and without the button line up alike.
 */
export function SettingsSection({ title, onReset, children }: SettingsSectionProps) {
  const { t } = useTranslation()
  return (
    <section className="grid gap-2 not-first:border-t not-first:pt-3">
      <div className="flex min-h-7 items-center justify-between gap-2">
        <h3 className="font-medium text-sm">{title}</h3>
        {onReset && (
          <Button variant="ghost" size="xs" onClick={onReset}>
            <RotateCcw />
            {t('autoThumbnail.resetAppearance')}
          </Button>
        )}
      </div>
      {children}
    </section>
  )
}

interface ColorsSectionProps<Colors> {
  colors: Colors
  /**
   * The type demands a label for each colour, so a colour added to a config can't be left out of
   * its panel unnoticed.
   */
  labels: Record<keyof Colors, string>
  onChange(colors: Colors): void
  onReset(): void
}

/**
 * The keys of `labels` decide which fields appear and in what order, not those of `colors`. A
 * change copies all colours and replaces one, since the receiver swaps the whole `colors` object.
 */
export function ColorsSection<Colors extends Record<keyof Colors, string>>({
  colors,
  labels,
  onChange,
  onReset,
}: ColorsSectionProps<Colors>) {
  const { t } = useTranslation()
  return (
    <SettingsSection title={t('autoThumbnail.sectionColors')} onReset={onReset}>
      {(Object.keys(labels) as (keyof Colors)[]).map((key) => (
        <ColorField
          key={String(key)}
          label={labels[key]}
          value={colors[key]}
          onChange={(color) => onChange({ ...colors, [key]: color })}
        />
      ))}
    </SettingsSection>
  )
}

interface PictureSectionProps {
  /** Its address; empty for none. */
  picture: string
  /** Of its longer side, in pixels. */
  most: number
  texts: { title: string; hint: string; remove: string; own: string; none: string }
  onChange(picture: string): void
}

/** A picture of the user's in a title. */
export function PictureSection({ picture, most, texts, onChange }: PictureSectionProps) {
  const { t } = useTranslation()
  const [isUnreadable, setUnreadable] = useState(false)
  // Takes away an old error first, so it doesn't stay while the user picks again.
  async function choose() {
    setUnreadable(false)
    const path = await pickImageFile()
    // Nothing was picked, so the current picture stays.
    if (path === null) return
    try {
      // `onChange` runs only once the import has succeeded. If it fails, the title keeps its
      // former picture, and the user sees the alert.
      onChange(await importImageFile(path, most))
    } catch (error) {
      logError(`[titles] an image can't be read: ${describeError(error)}`)
      setUnreadable(true)
    }
  }
  return (
    <SettingsSection title={texts.title}>
      <p className="text-muted-foreground text-xs">{texts.hint}</p>
      <div className="flex flex-wrap items-center gap-2">
        <Button variant="outline" size="sm" onClick={choose}>
          <ImagePlus />
          {t('autoThumbnail.uploadCustomImage')}
        </Button>
        {picture && (
          <Button
            variant="ghost"
            size="sm"
            onClick={() => {
              // The error belongs to an earlier attempt and would make no sense next to an emptied
              // picture.
              setUnreadable(false)
              onChange('')
            }}
          >
            <RotateCcw />
            {texts.remove}
          </Button>
        )}
        <span className="text-muted-foreground text-xs">{picture ? texts.own : texts.none}</span>
      </div>
      {isUnreadable && (
        <p role="alert" className="text-destructive-foreground text-sm">
          {t('autoThumbnail.decorativeInvalid')}
        </p>
      )}
    </SettingsSection>
  )
}

/**
 * Last part of the translation key for each position; `top` becomes `autoThumbnail.positionTop`.
 */
const POSITION_NAMES = {
  top: 'positionTop',
  center: 'positionCenter',
  bottom: 'positionBottom',
} as const

/**
 * Needs nothing of a config but `position`, so any template with that field can use it. The
 * heading also serves as the accessible name of the toggle group, which has no visible label of
 * its own.
 */
export function PositionSection({ config, onChange }: SettingsProps<{ position: TitlePosition }>) {
  const { t } = useTranslation()
  const title = t('autoThumbnail.sectionCommentLayout')
  return (
    <SettingsSection title={title}>
      <PresetToggleGroup
        aria-label={title}
        value={config.position}
        presets={TITLE_POSITIONS.map((value) => ({
          value,
          label: t(`autoThumbnail.${POSITION_NAMES[value]}`),
        }))}
        onSelect={(position) => onChange({ position })}
      />
    </SettingsSection>
  )
}

interface TimingSectionProps extends SettingsProps<{ startSec: number; holdSec: number }> {
  holdMin?: number
  children?: ReactNode
}

/**
 * `children` come above the shared fields, for timing that only one template has. `holdMin` is
 * passed after the spread config, so a field of that name in the config couldn't override it.
 * Start and hold are reported separately.
 */
export function TimingSection({ config, onChange, holdMin, children }: TimingSectionProps) {
  const { t } = useTranslation()
  return (
    <SettingsSection title={t('autoThumbnail.sectionTiming')}>
      {children}
      <TimingFields
        {...config}
        holdMin={holdMin}
        onStart={(startSec) => onChange({ startSec })}
        onHold={(holdSec) => onChange({ holdSec })}
      />
    </SettingsSection>
  )
}
