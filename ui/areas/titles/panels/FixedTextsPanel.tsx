/*
 * Renders one labelled field for each text of a template that fixes where its texts stand, and
 * sends each edit upwards as a whole new config. FIELDS decides which texts a template shows,
 * under which label and with how many rows. The sample text stands only as the placeholder, while
 * the value is read from the config through fixedText. Nothing typed is kept here, so a field
 * shows an edit once the parent has passed the changed config back.
 */
import { useEffect, useEffectEvent } from 'react'
import { useTranslation } from 'react-i18next'
import type { TemplateId } from '../../../../common/titles'
import type en from '../../../i18n/en.json'
import { Input } from '../../../kit/controls/Input'
import { Label } from '../../../kit/controls/Label'
import { Textarea } from '../../../kit/controls/Textarea'
import { useSampleText } from '../design/useSampleText'
import { fixedText, sampleOf } from '../work/fixedTexts'
import { type FixedConfig, titleTemplates } from '../work/titleTemplates'

type Field = readonly [Extract<keyof typeof en.autoThumbnail, `field${string}`>, number]

/** Of each text its name, and how many lines it usually has. */
const FIELDS: Record<TemplateId, Record<string, Field>> = {
  'tiktok-torn': {
    title: ['fieldTitle', 1],
    description: ['fieldDescription', 3],
    bannerLine1: ['fieldBannerLine1', 1],
    bannerLine2: ['fieldBannerLine2', 1],
  },
  'tiktok-gradient': { text: ['fieldGradientText', 4] },
  'tiktok-intro': { title: ['fieldIntroTitle', 2], subtitle: ['fieldIntroSubtitle', 1] },
  'tiktok-news': { tag: ['fieldNewsTag', 1], headline: ['fieldNewsHeadline', 2] },
  'tiktok-comment': {
    username: ['fieldCommentUsername', 1],
    comment: ['fieldCommentText', 2],
    likeCount: ['fieldCommentLikes', 1],
  },
  custom: {},
  freeform: {},
}

/**
 * The label, the field and the focusing in begin have to agree on this id, for begin finds the
 * field in the document by it.
 */
const idOf = (key: string) => `title-text-${key}`

interface FixedTextsPanelProps {
  templateId: TemplateId
  /** With what the video says. */
  config: FixedConfig
  /** The title is to be written at once. */
  isWriting?: boolean
  onChange(content: object): void
}

/** What one video says, in a template that places its texts itself. */
export function FixedTextsPanel(props: FixedTextsPanelProps) {
  const { templateId, config, isWriting, onChange } = props
  const { t } = useTranslation()
  const sampleText = useSampleText()
  // Looks for the key whose entry in the template's texts is 'title' and focuses its field.
  // Nothing happens where there is no such key, or where no field with its id is rendered.
  const begin = useEffectEvent(() => {
    const { texts } = titleTemplates[templateId]
    const title = Object.keys(texts).find((key) => texts[key] === 'title')
    if (isWriting && title) document.getElementById(idOf(title))?.focus()
  })
  // Runs on mount alone, so a later change of isWriting doesn't pull the focus away from where the
  // user is.
  useEffect(() => begin(), [])
  const fields = Object.entries(FIELDS[templateId])
  // Holds for custom and freeform, whose entries in FIELDS are empty. It has to come after the
  // hooks, which must run in the same order on each render.
  if (fields.length === 0) {
    return <p className="text-muted-foreground text-sm">{t('autoThumbnail.contentHintShared')}</p>
  }
  return (
    <div className="grid grid-cols-[repeat(auto-fit,minmax(14rem,1fr))] gap-x-4 gap-y-3">
      {fields.map(([key, [name, rows]]) => {
        const field = {
          id: idOf(key),
          placeholder: sampleText(sampleOf(templateId, key)).replaceAll('\n', ' '),
          value: fixedText(config, key),
          onChange: ({ currentTarget }: { currentTarget: { value: string } }) =>
            onChange({ ...config, [key]: currentTarget.value }),
        }
        return (
          <div key={key} className="grid content-start gap-1">
            <Label htmlFor={field.id}>{t(`autoThumbnail.${name}`)}</Label>
            {rows === 1 ? <Input {...field} /> : <Textarea rows={rows} {...field} />}
          </div>
        )
      })}
    </div>
  )
}
