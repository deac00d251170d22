/*
 * Sums up the finished voices by section and offers the ways on from there. The button sends them
 * to the pools with their sections kept apart, while each further target gets one flat list of
 * paths. Both read the same summary, so the counts match what is sent.
 */
import { useTranslation } from 'react-i18next'
import { NextStepFrame } from '../../../project/nextStep/NextStepNode'
import { NextStepRow } from '../../../project/nextStep/NextStepRow'
import { useNextStep } from '../../../project/nextStep/useNextStep'
import { useVoiceFlow } from '../work/voiceFlow'
import { VOICE_SECTIONS } from '../work/voiceJob'
import { SendToPoolsButton } from './SendToPoolsButton'

/** How many voices each section has, and the way to the videos and to the tools that take all in one place. */
export function VoiceBatchNextPanel() {
  const { t } = useTranslation()
  const { summary } = useVoiceFlow().state.batch
  // Targets with pools are left out, because the button above the rows already serves pools. The
  // rest get the paths in the order of VOICE_SECTIONS, whatever order the voices were finished in.
  const others = useNextStep()
    .targetsOf('voice-workflow', 'voice')
    .filter(({ pools }) => !pools)
  return (
    <NextStepFrame>
      <dl className="grid gap-1.5 text-sm">
        {VOICE_SECTIONS.map((section) => (
          <div key={section} className="flex justify-between gap-2">
            <dt className="text-muted-foreground">{t(`sections.${section}.label`)}</dt>
            <dd className="tabular-nums">
              {t('voiceBatch.voices', { count: summary.readyPaths[section].length })}
            </dd>
          </div>
        ))}
      </dl>
      <SendToPoolsButton summary={summary} className="w-full" />
      {others.map((target) => (
        <NextStepRow
          key={target.id}
          {...target}
          paths={VOICE_SECTIONS.flatMap((section) => summary.readyPaths[section])}
        />
      ))}
    </NextStepFrame>
  )
}
