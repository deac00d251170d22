import type { ComponentType } from 'react'
import type { TemplateId } from '../../../../common/titles'
import { type FixedConfig, mergeDesign, type TitleConfig } from '../work/titleTemplates'
import { CommentSettings } from './CommentSettings'
import { CustomSettings } from './CustomSettings'
import { GradientSettings } from './GradientSettings'
import { IntroSettings } from './IntroSettings'
import { NewsSettings } from './NewsSettings'
import type { SettingsProps } from './sections'
import { TornSettings } from './TornSettings'

// biome-ignore lint/suspicious/noExplicitAny: each template has settings of its own
type AnySettings = ComponentType<SettingsProps<any>>

const SETTINGS: Record<Exclude<TemplateId, 'freeform'>, AnySettings> = {
  'tiktok-torn': TornSettings,
  'tiktok-gradient': GradientSettings,
  'tiktok-intro': IntroSettings,
  'tiktok-news': NewsSettings,
  'tiktok-comment': CommentSettings,
  custom: CustomSettings,
}

interface FixedSettingsProps {
  templateId: TemplateId
  config: FixedConfig
  /** Gets all of the settings. */
  onChange(config: TitleConfig): void
}

/** The settings of a template that places its texts itself, which all videos share. */
export function FixedSettings({ templateId, config, onChange }: FixedSettingsProps) {
  if (templateId === 'freeform') return null
  const Settings = SETTINGS[templateId]
  return (
    <Settings
      config={config}
      onChange={(changes) => onChange(mergeDesign(templateId, { ...config, ...changes }))}
    />
  )
}
