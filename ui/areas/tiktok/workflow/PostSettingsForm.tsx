/*
 * Draws the settings for posting and keeps none of them itself. Each control shows a value from
 * the settings passed in and reports a change through onChange, so a choice is seen only once the
 * owner has taken it over. The times appear for scheduled posts alone, while the audience and the
 * permissions are there in either case.
 */
import { type ReactNode, useId } from 'react'
import { useTranslation } from 'react-i18next'
import type { PostSettings } from '../../../../common/tiktok'
import { Checkbox } from '../../../kit/controls/Checkbox'
import { Label } from '../../../kit/controls/Label'
import {
  Select,
  SelectItem,
  SelectPopup,
  SelectTrigger,
  SelectValue,
} from '../../../kit/overlays/Select'
import { ScheduleFields } from './ScheduleFields'

/**
 * The order is that of the menu. Each value is stored as it stands and also ends a translation
 * key, so a new one needs its text.
 */
const AUDIENCES = ['everyone', 'friends', 'only_you'] as const
/**
 * Each name does three jobs: it is the setting that is read, the key of the change that is
 * reported, and the end of a translation key. A name added here therefore has to be a yes-or-no
 * setting with a text of its own.
 */
const PERMISSIONS = ['allowComment', 'allowReuse', 'discloseContent', 'aiGenerated'] as const

interface PostSettingsFormProps {
  settings: PostSettings
  /** Why TikTok would not take these times. */
  problem: string | null
  /** Stands above the times. */
  outlook?: ReactNode
  /** Belongs to what viewers may do and are told. */
  children?: ReactNode
  /**
   * Carries only the fields that changed, so the receiver has to merge them into the settings and
   * not replace these.
   */
  onChange(changes: Partial<PostSettings>): void
}

/** When the videos of an account appear, who can watch them, and what viewers may do. */
export function PostSettingsForm(props: PostSettingsFormProps) {
  const { settings, problem, outlook, children, onChange } = props
  const { t } = useTranslation()
  // Ties the label to the select, and stays unique if the form is on the page more than once.
  const id = useId()
  // Only a schedule has a dateISO, so the kind is checked before it is read. The date becomes a
  // Date for the fields and goes back as an ISO string in UTC: 12:00 picked at UTC+2 is kept as
  // 10:00Z. The fields must hand back a valid Date, since toISOString throws on any other.
  const { whenToPost, whoCanWatch, scheduleIntervalMinutes } = settings
  // A problem takes the place of the outlook in the same cell. The select can report null, which
  // is dropped, so the audience is never emptied.
  return (
    <>
      {whenToPost.kind === 'schedule' && (
        <fieldset className="grid grid-cols-[auto_1fr] items-baseline gap-2 low:gap-1">
          {/* Only a floating legend is a part of the grid. */}
          <legend className="float-left font-medium text-sm">
            {t('tiktok.uploader.settings.scheduleStart')}
          </legend>
          {problem ? (
            <p role="alert" className="text-end text-destructive-foreground text-xs">
              {problem}
            </p>
          ) : (
            outlook
          )}
          <div className="col-span-2">
            <ScheduleFields
              date={new Date(whenToPost.dateISO)}
              intervalMinutes={scheduleIntervalMinutes}
              onDateChange={(date) =>
                onChange({ whenToPost: { kind: 'schedule', dateISO: date.toISOString() } })
              }
              onIntervalChange={(minutes) => onChange({ scheduleIntervalMinutes: minutes })}
            />
          </div>
        </fieldset>
      )}
      <div className="flex items-center justify-between gap-3">
        <Label htmlFor={id}>{t('tiktok.uploader.settings.whoCanWatch')}</Label>
        <Select
          value={whoCanWatch}
          onValueChange={(audience) => audience && onChange({ whoCanWatch: audience })}
        >
          <SelectTrigger id={id}>
            <SelectValue>
              {(audience: PostSettings['whoCanWatch']) =>
                t(`tiktok.uploader.settings.audience.${audience}`)
              }
            </SelectValue>
          </SelectTrigger>
          <SelectPopup>
            {AUDIENCES.map((audience) => (
              <SelectItem key={audience} value={audience}>
                {t(`tiktok.uploader.settings.audience.${audience}`)}
              </SelectItem>
            ))}
          </SelectPopup>
        </Select>
      </div>
      <fieldset className="grid grid-cols-2 items-baseline gap-2 low:gap-1">
        <legend className="float-left col-span-full row-start-1 font-medium text-sm">
          {t('tiktok.uploader.settings.allowUsersTo')}
        </legend>
        {PERMISSIONS.map((field) => (
          <Label key={field} className="font-normal">
            <Checkbox
              checked={settings[field]}
              onCheckedChange={(checked) => onChange({ [field]: checked })}
            />
            {t(`tiktok.uploader.settings.${field}`)}
          </Label>
        ))}
        {children}
      </fieldset>
    </>
  )
}
