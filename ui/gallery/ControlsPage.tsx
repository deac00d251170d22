/*
 * Shows the basic controls of the kit side by side, in their variants, sizes and states, under one
 * titled list of samples. ControlsPage lays out buttons, badges and cards itself and hands the
 * rest to helper components, each of which returns one Sample. State is held in the helper that
 * needs it, so picking a day or a language here changes that sample and does not rerender the
 * others. Texts come mostly from the translation keys of real screens, so the samples change
 * length with the language.
 */
import { addDays } from 'date-fns'
import { Download, Plus, Search, Trash2 } from 'lucide-react'
import { useId, useState } from 'react'
import { useTranslation } from 'react-i18next'
import type { Language } from '../i18n/i18n'
import { Badge } from '../kit/controls/Badge'
import { Button, type ButtonProps } from '../kit/controls/Button'
import { Calendar } from '../kit/controls/Calendar'
import {
  Card,
  CardAction,
  CardDescription,
  CardHeader,
  CardPanel,
  CardTitle,
} from '../kit/controls/Card'
import { Checkbox } from '../kit/controls/Checkbox'
import { LanguageChoice, ThemeChoice } from '../kit/controls/ChoiceCard'
import { Input } from '../kit/controls/Input'
import { Label } from '../kit/controls/Label'
import { NumberStepper } from '../kit/controls/NumberStepper'
import { Radio, RadioGroup } from '../kit/controls/RadioGroup'
import { Slider } from '../kit/controls/Slider'
import { Switch } from '../kit/controls/Switch'
import { Textarea } from '../kit/controls/Textarea'
import { TimePicker } from '../kit/controls/TimePicker'
import { Sample, Samples } from './Sample'

/**
 * The leading undefined passes no variant, so the first button shows whatever Button falls back
 * to. Its React key then becomes 'default', which must not be added here as a variant too, or two
 * siblings would share a key.
 */
const BUTTONS = [
  undefined,
  'secondary',
  'outline',
  'ghost',
  'link',
  'destructive',
  'destructive-outline',
] as const
/**
 * Sizes for buttons with a text. They are kept apart from the icon sizes because each list is
 * mapped to different children.
 */
const SIZES = ['xs', 'sm', 'default', 'lg', 'xl'] as const
/**
 * Sizes for buttons that hold just an icon. Such a button has no text to be named by, so the
 * markup that maps this list also sets an aria-label.
 */
const ICON_SIZES = ['icon-xs', 'icon-sm', 'icon', 'icon-lg', 'icon-xl'] as const
/**
 * Crossed with three sizes below, so these eight variants give 24 badges. The key joins size and
 * variant, as in 'smerror', because neither is unique alone.
 */
const BADGES = [
  'default',
  'secondary',
  'outline',
  'destructive',
  'error',
  'info',
  'success',
  'warning',
] as const

/**
 * Holds no state of its own. The button rows, badges and cards are plain markup, and the stateful
 * samples follow as components so that their hooks stay with them.
 */
export function ControlsPage() {
  const { t } = useTranslation()
  // Makes one button for each entry of BUTTONS, with the same props laid over all of them. The
  // state is spread after variant, so a variant inside it would win over the one from the list and
  // make the whole row look alike. An empty object gives the plain row.
  const buttons = (state: Partial<ButtonProps>) =>
    BUTTONS.map((variant) => (
      <Button key={variant ?? 'default'} variant={variant} {...state}>
        <Plus />
        {t('projects.createNew')}
      </Button>
    ))
  return (
    <Samples title="Controls">
      <Sample title="Button">{buttons({})}</Sample>
      <Sample title="Button, busy">{buttons({ loading: true })}</Sample>
      <Sample title="Button, disabled">{buttons({ disabled: true })}</Sample>
      <Sample title="Button, sizes">
        {SIZES.map((size) => (
          <Button key={size} size={size} variant="outline">
            <Download />
            {t('update.updateNow')}
          </Button>
        ))}
        {ICON_SIZES.map((size) => (
          <Button key={size} size={size} variant="outline" aria-label={t('projects.delete')}>
            <Trash2 />
          </Button>
        ))}
      </Sample>
      <Sample title="Badge">
        {(['sm', 'default', 'lg'] as const).flatMap((size) =>
          BADGES.map((variant) => (
            <Badge key={size + variant} size={size} variant={variant}>
              {t('nav.newBadge')}
            </Badge>
          )),
        )}
      </Sample>
      <Sample title="Card">
        <Card className="w-96">
          <CardHeader>
            <CardTitle>{t('review.incompleteTitle')}</CardTitle>
            <CardDescription>{t('settings.displayDesc')}</CardDescription>
            <CardAction>
              <Button size="sm" variant="outline">
                {t('projects.changeParentPath')}
              </Button>
            </CardAction>
          </CardHeader>
          <CardPanel className="text-sm">{t('settings.privacyDesc')}</CardPanel>
        </Card>
        <Card className="w-96">
          <CardPanel className="text-sm">{t('projects.driveSetup.body')}</CardPanel>
        </Card>
      </Sample>
      <TextFields />
      <Choices />
      <CardChoices />
      <Amounts />
      <Times />
    </Samples>
  )
}

/**
 * Needs no state: the fields start from defaultValue or a placeholder and keep what is typed
 * themselves. The first input is named by its Label through the matching id "project-name", so the
 * two strings must change together; the others carry an aria-label instead. The unstyled input
 * sits in a span that draws the frame and the icon for it.
 */
function TextFields() {
  const { t } = useTranslation()
  // One text serves as the visible label and as the accessible name of the inputs that have no
  // Label.
  const name = t('projects.projectName')
  return (
    <Sample title="Input, Textarea, Label">
      <div className="grid w-80 gap-3">
        <Label htmlFor="project-name">{name}</Label>
        <Input id="project-name" placeholder={t('projects.search')} />
        <Input aria-label={name} size="sm" defaultValue="sm" />
        <Input aria-label={name} size="lg" defaultValue="lg" />
        <Input aria-label={name} aria-invalid defaultValue="a/b" />
        <Input aria-label={name} disabled defaultValue={t('projects.untitled')} />
        <Input aria-label={name} type="search" placeholder={t('projects.search')} />
        <Input aria-label={name} type="file" />
        <span className="field-frame items-center ps-2.5" data-slot="input-group">
          <Search className="size-4 text-muted-foreground" />
          <Input unstyled aria-label={name} placeholder={t('projects.search')} />
        </span>
      </div>
      <div className="grid w-80 gap-3">
        {(['sm', 'default', 'lg'] as const).map((size) => (
          <Textarea
            key={size}
            size={size}
            aria-label={t('voice.content.title')}
            defaultValue={t('projects.driveSetup.body')}
          />
        ))}
        <Textarea rows={6} aria-label={t('voice.content.title')} aria-invalid placeholder="…" />
        <Textarea aria-label={t('voice.content.title')} disabled placeholder="…" />
      </div>
    </Sample>
  )
}

/**
 * Shows checkboxes, radios and switches, each wrapped in a Label so that its text names the
 * control. The radio group starts on "system" and has "dark" disabled, which puts a chosen, a free
 * and a disabled option next to each other. The indeterminate checkbox is written out separately
 * because it gets no default value.
 */
function Choices() {
  const { t } = useTranslation()
  // Shared by the checkboxes and the switches. The checkboxes add an invalid state as a third
  // entry, and index < 2 checks the first two, so the invalid one starts empty. The switches cross
  // both states with on and off, which gives four. The keys are built from the JSON of the state,
  // as in '{"disabled":true}false', so two equal states in the list would clash.
  const states = [{}, { disabled: true }]
  return (
    <Sample title="Checkbox, Radio, Switch">
      <div className="grid gap-3">
        {[...states, { 'aria-invalid': true }].map((state, index) => (
          <Label key={JSON.stringify(state)}>
            <Checkbox defaultChecked={index < 2} {...state} />
            {t('import.keepAudio')}
          </Label>
        ))}
        <Label>
          <Checkbox indeterminate />
          {t('import.keepAudio')}
        </Label>
      </div>
      <RadioGroup defaultValue="system" aria-label={t('settings.theme')}>
        <Label>
          <Radio value="light" />
          {t('settings.themeLight')}
        </Label>
        <Label>
          <Radio value="system" />
          {t('settings.themeSystem')}
        </Label>
        <Label>
          <Radio value="dark" disabled />
          {t('settings.themeDark')}
        </Label>
      </RadioGroup>
      <div className="grid gap-3">
        {states.flatMap((state) =>
          [true, false].map((on) => (
            <Label key={`${JSON.stringify(state)}${on}`}>
              <Switch defaultChecked={on} {...state} />
              {t('settings.driveAutoBackup')}
            </Label>
          )),
        )}
      </div>
    </Sample>
  )
}

/**
 * Pairs a choice that gets its value from here with one that gets no value or handler from here.
 * Both are named by the same hidden span, since neither has a visible heading of its own.
 */
function CardChoices() {
  // Picking a card only moves the selection within this sample; the handler passed on is the bare
  // state setter, so the language of the gallery stays as it is.
  const [language, setLanguage] = useState<Language>('vi')
  // Generated rather than fixed, so the aria-labelledby reference stays unique on the page even if
  // this sample were rendered twice.
  const id = useId()
  return (
    <Sample title="LanguageChoice, ThemeChoice">
      <span id={id} className="sr-only">
        {useTranslation().t('settings.display')}
      </span>
      <LanguageChoice selected={language} onSelect={setLanguage} aria-labelledby={id} />
      <ThemeChoice aria-labelledby={id} />
    </Sample>
  )
}

/**
 * The sliders keep their own values, while the steppers are driven by value and onChange. The
 * slider with a pair of defaults, 20 and 80, shows a range instead of a single amount.
 */
function Amounts() {
  const { t } = useTranslation()
  // Three steppers write to this state but just the first reads it. The one with null and the
  // disabled one with 3 have fixed values, so a change in the empty stepper shows up in the first
  // one and leaves its own field empty.
  const [seconds, setSeconds] = useState(2)
  // Starts exactly at the max of its stepper, so the upper limit is visible at once. With a step
  // of 0.5, going down once leads to 12, and 25 steps lead to 0.
  const [longest, setLongest] = useState(12.5)
  const label = t('review.durationTolerance')
  return (
    <Sample title="Slider, NumberStepper">
      <div className="grid w-72 gap-4">
        <Slider defaultValue={40} aria-label={label} />
        <Slider defaultValue={[20, 80]} aria-label={label} />
        <Slider aria-label={label} disabled defaultValue={60} />
      </div>
      <Slider className="h-44" orientation="vertical" defaultValue={30} aria-label={label} />
      <div className="grid gap-3">
        <NumberStepper value={seconds} onChange={setSeconds} min={0} max={5} aria-label={label} />
        <NumberStepper
          className="w-28"
          value={longest}
          onChange={setLongest}
          min={0}
          max={12.5}
          step={0.5}
          aria-label={label}
        />
        <NumberStepper value={null} onChange={setSeconds} aria-label={label} />
        <NumberStepper value={3} onChange={setSeconds} aria-label={label} disabled />
      </div>
    </Sample>
  )
}

/**
 * Keeps a picked day and a picked time, which are independent: choosing a day does not touch the
 * time or its minimum.
 */
function Times() {
  const { t } = useTranslation()
  // The initial date is used on the first render alone. The limits of the calendar are worked out
  // again on each render, from now to ten days later, so on 5 March they would be 5 and 15 March.
  const [day, setDay] = useState(new Date())
  // Both time pickers show and set this one value, so a change in either appears in the other.
  // They differ in minTime: null sets no minimum, and "14:07" is one that falls between round
  // minutes. The start of 18:30 lies after it.
  const [time, setTime] = useState('18:30')
  // Spread onto both pickers, so the property names have to match the props of TimePicker.
  const labels = {
    label: t('tiktok.uploader.settings.scheduleTime'),
    hourLabel: t('tiktok.uploader.settings.hour'),
    minuteLabel: t('tiktok.uploader.settings.minute'),
  }
  return (
    <Sample title="Calendar, TimePicker">
      <Calendar value={day} from={new Date()} to={addDays(new Date(), 10)} onPick={setDay} />
      <TimePicker value={time} onChange={setTime} minTime={null} {...labels} />
      <TimePicker value={time} onChange={setTime} minTime="14:07" {...labels} />
    </Sample>
  )
}
