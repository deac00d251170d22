import { z } from 'zod'
import { settings, text } from '../../../../common/checks'
import { invokeFsExists } from '../../../client/ipcClient'
import { loadProjectSettings } from '../../../project/projectDraft'
import type { OpenProject } from '../../../project/work'
import { storedClip } from './recording/ownFiles'
import { DESIGN_OPTIONS, type DesignAttribute, type DesignSource } from './voiceDesign'
import { DEFAULT_VOICE_SOURCE, type VoiceGenMode, type VoiceSource } from './voiceSource'

/** What the user has filled in to have a voice made. */
export interface VoiceSettings {
  mode: 'clone' | 'design'
  cloneSource: VoiceSource
  design: DesignSource
  /** What is to be read. */
  text: string
  /** 1 is as fast as the voice speaks by itself. */
  speed: number
}

const field = text.catch('')

const cloneSource = z.object({
  sourceType: z.enum(['template', 'user']), // a recording of the user's has to be chosen again
  templateId: field,
  templateName: field,
  userVoiceId: field,
  refAudioPath: field,
  refAudioKey: field,
  refText: field,
})

const form = settings({
  mode: z.enum(['clone', 'design']).catch('clone'),
  cloneSource: cloneSource.catch(DEFAULT_VOICE_SOURCE as z.infer<typeof cloneSource>),
  design: z.custom<DesignSource>(),
  text: field,
  speed: z.number().catch(1),
})

/** As they are kept with a project. */
export const voiceSettings: z.ZodType<VoiceSettings> = z
  .record(text, z.unknown())
  .catch({})
  .transform((stored) =>
    form.parse({
      // Earlier versions had all fields side by side.
      cloneSource: { ...stored, sourceType: stored.cloneSourceType },
      ...stored,
      design: designIn(stored),
    }),
  )

/** Earlier versions stored the options one by one, or the words for the service: "Female, Elderly". */
function designIn({ design, designGender, designAge, designPitch, instruct }: Stored) {
  const words = [
    ...Object.values(design ?? {}),
    ...[designGender, designAge, designPitch],
    ...String(instruct).split(/ *, */),
  ]
  const chosen = (attribute: DesignAttribute) =>
    Object.entries(DESIGN_OPTIONS[attribute])
      .find((names) => names.some((name) => words.includes(name)))
      ?.at(0) ?? ''
  return { gender: chosen('gender'), age: chosen('age'), pitch: chosen('pitch') }
}
type Stored = Record<string, unknown>

export async function loadVoiceSettings({ id, dir }: OpenProject): Promise<VoiceSettings> {
  const legacyKey = `quorvane:voice-settings:${id}`
  const stored = await loadProjectSettings(dir, 'voice-settings', voiceSettings, legacyKey)
  const { cloneSource } = stored
  if (!cloneSource.refAudioPath) return stored
  const refAudioPath = storedClip(dir, cloneSource.refAudioPath)
  const isThere = refAudioPath && (await invokeFsExists(refAudioPath).catch(() => true))
  return {
    ...stored,
    cloneSource: isThere ? { ...cloneSource, refAudioPath } : DEFAULT_VOICE_SOURCE,
  }
}

/** The tab that the user is on. */
export function genModeOf({ mode, cloneSource }: VoiceSettings): VoiceGenMode {
  if (mode === 'design') return 'design'
  return cloneSource.sourceType === 'template' ? 'template' : 'mine'
}
