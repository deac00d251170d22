/*
 * Draws the four pictures of the batch introduction from translated sample texts. The counts and
 * prices in them are worked out from those same texts by one hook, so the pictures agree with each
 * other in any language. Small helpers add the section names, the pointer and the staggered
 * entrance, and the real switch, cost and button controls are shown with fixed values and handlers
 * that do nothing.
 */
import { ArrowDown, AudioLines, MousePointer2, Plus } from 'lucide-react'
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { cn } from '../../../kit/cn'
import { CutText } from '../../../kit/content/CutText'
import { Badge } from '../../../kit/controls/Badge'
import { Button } from '../../../kit/controls/Button'
import type { BySection, VoiceSection } from '../work/voiceBatch'
import { useCountsCredits } from '../work/voiceFlow'
import { VOICE_SECTIONS } from '../work/voiceJob'
import { VoiceBatchCost } from './VoiceBatchCost'
import { VoiceBatchModeSwitch } from './VoiceBatchModeSwitch'

/** The scripts in the pictures; their keys are those of `voiceBatchIntro`. */
const INTRO_SAMPLE_TEXTS = {
  open: ['sampleOpen1', 'sampleOpen2'],
  body: ['sampleBody'],
  end: ['sampleEnd'],
} as const
/**
 * A fixed balance, so the cost picture doesn't depend on what the user has left.
 */
const INTRO_SAMPLE_BALANCE = 5000

/**
 * Applied as inline styles, since the colour is looked up by section while rendering.
 */
const SECTION_COLORS: BySection<string> = { open: '#3b82f6', body: '#8b5cf6', end: '#10b981' }

/** Moves for some seconds only: the picture may stand there for long. */
const BOUNCING = 'animate-bounce [animation-iteration-count:4]'

/** What many voices at once are good for. Each picture is that of the controls themselves. */
export const VOICE_BATCH_INTRO_SLIDES = [
  { key: 'switch', Picture: SwitchSlideMock },
  { key: 'boxes', Picture: BoxesSlideMock },
  { key: 'cost', Picture: CostSlideMock },
  { key: 'send', Picture: SendSlideMock },
] as const

/**
 * Translates the samples and derives the totals from them. Joining without a separator makes
 * credits the plain sum of the lengths: texts of 10, 12, 20 and 8 characters give a count of 4 and
 * 50 credits.
 */
function useSamples() {
  const { t } = useTranslation()
  const textsOf = (section: VoiceSection) =>
    INTRO_SAMPLE_TEXTS[section].map((key) => t(`voiceBatchIntro.${key}`))
  const texts = VOICE_SECTIONS.flatMap(textsOf)
  return { textsOf, count: texts.length, credits: texts.join('').length }
}

/**
 * The slide pictures have to stay function declarations: the list above names them before they are
 * defined, which works through hoisting but would throw for a const. The switch here is shown as
 * on, and its handler ignores presses.
 */
function SwitchSlideMock() {
  const { t } = useTranslation()
  return (
    <>
      <Rising place={0} className="flex items-center justify-between gap-2">
        <span className="font-medium text-sm">{t('voiceWorkflow.step2')}</span>
        <span className="relative">
          <VoiceBatchModeSwitch active onChange={() => {}} />
          <Pointer />
        </span>
      </Rising>
      {VOICE_SECTIONS.map((section, index) => (
        <Rising key={section} place={index + 1} className="grid gap-1.5">
          <SectionName section={section} />
          <span className="h-9 rounded-lg border border-input/50 bg-card" />
        </Rising>
      ))}
    </>
  )
}

/**
 * Prices each sample by its own length, so the rows add up to the total on the cost picture. The
 * text is also the React key, so two samples of one section must not be the same.
 */
function BoxesSlideMock() {
  const { t } = useTranslation()
  const { textsOf } = useSamples()
  const countsCredits = useCountsCredits()
  return VOICE_SECTIONS.map((section, index) => (
    <Rising key={section} place={index} className="grid gap-1.5">
      <span className="flex items-center gap-2">
        <SectionName section={section} />
        <Badge variant="secondary">{textsOf(section).length}</Badge>
        <Badge variant="outline" className="ms-auto">
          <Plus />
          {t('voiceBatch.add')}
        </Badge>
      </span>
      {textsOf(section).map((text) => (
        <span
          key={text}
          className="flex items-center justify-between gap-3 rounded-lg border bg-card px-2.5 py-1 text-xs"
        >
          <CutText>{text}</CutText>
          <span className="shrink-0 text-muted-foreground tabular-nums">
            {countsCredits
              ? t('voiceBatch.credits', { count: text.length })
              : t('voice.perCreditHint', { num: text.length })}
          </span>
        </span>
      ))}
    </Rising>
  ))
}

/**
 * The counts per section come from the key lists, 2, 1 and 1, and match the total of 4 on the
 * button. A missing amount of 0 shows the case in which the balance is enough.
 */
function CostSlideMock() {
  const { t } = useTranslation()
  const { count, credits } = useSamples()
  const { open, body, end } = INTRO_SAMPLE_TEXTS
  return (
    <>
      <Rising place={0} className="rounded-lg border bg-card p-4">
        <VoiceBatchCost
          summary={{
            credits,
            pendingBySection: { open: open.length, body: body.length, end: end.length },
          }}
          balance={INTRO_SAMPLE_BALANCE}
          missing={0}
        />
      </Rising>
      <Rising place={1} className="relative grid">
        <Button>{t('voiceBatch.generate', { count, credits })}</Button>
        <Pointer />
      </Rising>
    </>
  )
}

/**
 * The button appears first at place 0 and the columns follow from place 1, so the picture reads
 * from the press to its result.
 */
function SendSlideMock() {
  const { t } = useTranslation()
  const { textsOf, count } = useSamples()
  return (
    <>
      <Rising place={0} className="grid justify-items-center gap-3">
        <Button>{t('voiceBatch.send', { count })}</Button>
        <ArrowDown className={`size-5 text-muted-foreground ${BOUNCING}`} />
      </Rising>
      <div className="grid grid-cols-3 gap-3">
        {VOICE_SECTIONS.map((section, index) => (
          <Rising
            key={section}
            place={index + 1}
            className="grid grid-cols-1 content-start gap-1.5"
          >
            <SectionName section={section} />
            {textsOf(section).map((text) => (
              <span
                key={text}
                className="flex items-center gap-1.5 rounded-lg border bg-card px-2 py-1.5 text-xs"
              >
                <AudioLines className="size-3.5 shrink-0 text-muted-foreground" />
                <CutText>{text}</CutText>
              </span>
            ))}
          </Rising>
        ))}
      </div>
    </>
  )
}

/**
 * The dot keeps its colour in forced colours mode, where the system would otherwise replace the
 * background and the sections would look alike.
 */
const SectionName = ({ section }: { section: VoiceSection }) => (
  <span className="flex items-center gap-1.5 font-medium text-xs">
    <span
      className="size-2 forced-color-adjust-none rounded-full"
      style={{ background: SECTION_COLORS[section] }}
    />
    {useTranslation().t(`sections.${section}.label`)}
  </span>
)

/**
 * Placed absolutely, so the parent needs `relative`; without it the pointer would be positioned
 * against some element further out.
 */
const Pointer = () => (
  <MousePointer2
    className={`absolute end-6 -bottom-4 size-6 fill-foreground stroke-background ${BOUNCING}`}
  />
)

/**
 * A part of a picture that fades in and moves up.
 */
interface RisingProps {
  /** In the order in which the parts of the picture appear. */
  place: number
  /**
   * Merged after the shared classes, so a conflicting class given here wins.
   */
  className: string
  children: ReactNode
}

/**
 * The starting styles give the transition a state to begin from when the element first appears, so
 * no effect or state is needed. Place 3 waits 540 ms and, with its 500 ms transition, is at rest
 * after 1040 ms.
 */
const Rising = ({ place, className, children }: RisingProps) => (
  <div
    style={{ transitionDelay: `${place * 180}ms` }}
    className={cn(
      'min-w-0 transition duration-500 starting:translate-y-3 starting:opacity-0',
      className,
    )}
  >
    {children}
  </div>
)
