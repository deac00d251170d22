/*
 * Walks a new user through a few slides about making many voices at once. Two things can open the
 * dialog: the button, through local state, and the first visit, through a remembered mark together
 * with the canvas guide and the absence of earlier work. Closing it sets the mark and clears the
 * local state, and the last slide also hands control to onTry.
 */
import { createAtom, useAtom } from '@xstate/store-react'
import { CircleQuestionMark } from 'lucide-react'
import { useEffect, useRef, useState, useSyncExternalStore } from 'react'
import { useTranslation } from 'react-i18next'
import { textOrNull } from '../../../../common/checks'
import { isCanvasGuideSeen, subscribeCanvasGuideSeen } from '../../../kit/canvas/canvasGuideSeen'
import { Badge } from '../../../kit/controls/Badge'
import { Button } from '../../../kit/controls/Button'
import {
  Dialog,
  DialogDescription,
  DialogFooter,
  DialogHeader,
  DialogPanel,
  DialogPopup,
  DialogTitle,
} from '../../../kit/overlays/Dialog'
import { recall, remember } from '../../../kit/remember'
import { useCountsCredits, useVoiceFlow } from '../work/voiceFlow'
import { VOICE_BATCH_INTRO_SLIDES } from './introSlides'

const SEEN_KEY = 'quorvane:voice-batch-intro-seen'
/**
 * Read from storage once, when the module loads; after that the atom is what components follow.
 */
const seen = createAtom(recall(SEEN_KEY, textOrNull) === '1')

/**
 * Storage keeps the mark for the next start, and the atom makes the components on screen react
 * now. Without the second, a dialog that opened by itself would stay open.
 */
function markSeen() {
  remember(SEEN_KEY, '1')
  seen.set(true)
}

/**
 * Shows what many voices at once are good for. It opens by itself once, after the user has read how to
 * move around the canvas, unless they have found their way by then.
 */
export function VoiceBatchIntroDialog({ onTry }: { onTry(): void }) {
  const { t } = useTranslation()
  const isSeen = useAtom(seen)
  // Kept outside React, so finishing the canvas guide renders this again and can open the dialog
  // at that moment.
  const isGuideSeen = useSyncExternalStore(subscribeCanvasGuideSeen, isCanvasGuideSeen)
  // True after a press of the button, which opens the dialog whatever has been seen.
  const [isWanted, setWanted] = useState(false)
  const [slide, setSlide] = useState(0)
  // Gets the focus when the dialog opens, so that Enter leads on through the slides.
  const goOn = useRef<HTMLButtonElement>(null)
  const { jobs, batch } = useVoiceFlow().state
  const isBeginner = jobs.length === 0 && !batch.active
  const countsCredits = useCountsCredits()
  // The slide about cost is left out where credits are not counted, so the number of slides varies
  // and the last one has to be found from this list.
  const slides = VOICE_BATCH_INTRO_SLIDES.filter(({ key }) => countsCredits || key !== 'cost')
  // The list can get shorter while the dialog is open; an index past its end shows the first slide
  // instead of failing.
  const { key, Picture } = slides[slide] ?? VOICE_BATCH_INTRO_SLIDES[0]
  const isLast = slide === slides.length - 1

  // Having jobs or an active batch counts as having seen it, so the dialog does not pop up later
  // if the jobs are gone by then.
  useEffect(() => {
    if (!isBeginner) markSeen()
  }, [isBeginner])

  // The slide is kept after closing, so without the reset the dialog would reopen where it was
  // left.
  function open() {
    setSlide(0)
    setWanted(true)
  }
  // Both steps are needed: the mark closes a dialog that opened by itself, and the state closes
  // one opened by the button. The dialog's own requests get here only for a press on its close
  // button.
  function close() {
    markSeen()
    setWanted(false)
  }

  return (
    <>
      <Button variant="ghost" size="xs" className="text-muted-foreground" onClick={open}>
        <CircleQuestionMark />
        {t('voiceBatchIntro.open')}
      </Button>
      <Dialog
        open={isWanted || (!isSeen && isGuideSeen && isBeginner)}
        disablePointerDismissal
        onOpenChange={(_, { reason }) => reason === 'close-press' && close()}
      >
        <DialogPopup initialFocus={goOn}>
          <DialogHeader>
            <Badge variant="info" className="self-start">
              {t('voiceBatchIntro.badge')}
            </Badge>
            <DialogTitle>{t(`voiceBatchIntro.${key}.title`)}</DialogTitle>
            <DialogDescription className="min-h-10">
              {t(`voiceBatchIntro.${key}.desc`)}
            </DialogDescription>
          </DialogHeader>
          <DialogPanel>
            <div
              key={key}
              inert
              className="flex h-72 flex-col justify-center gap-4 overflow-hidden rounded-xl border bg-muted/50 px-6"
            >
              <Picture />
            </div>
          </DialogPanel>
          <DialogFooter className="sm:items-center">
            <Dots current={slide} slides={slides} />
            {slide === 0 ? (
              <Button variant="ghost" onClick={close}>
                {t('voiceBatchIntro.skip')}
              </Button>
            ) : (
              <Button variant="ghost" onClick={() => setSlide(slide - 1)}>
                {t('voiceBatchIntro.back')}
              </Button>
            )}
            <Button
              ref={goOn}
              onClick={() => {
                // Before the last slide the button only moves on; the return keeps it from closing
                // the dialog.
                if (!isLast) return setSlide(slide + 1)
                // The dialog is told to close before onTry runs, so that what onTry leads to is
                // not left behind it.
                close()
                onTry()
              }}
            >
              {t(isLast ? 'voiceBatchIntro.try' : 'voiceBatchIntro.next')}
            </Button>
          </DialogFooter>
        </DialogPopup>
      </Dialog>
    </>
  )
}

/**
 * The dots carry no text, so a screen reader gets the position in numbers: current counts from 0,
 * and the first of four slides reads 1/4.
 */
const Dots = ({ current, slides }: { current: number; slides: { key: string }[] }) => (
  <div className="me-auto flex gap-1.5">
    <span className="sr-only">
      {current + 1}/{slides.length}
    </span>
    {slides.map(({ key }, index) => (
      <span
        key={key}
        className={`h-1.5 rounded-full transition-[width] forced-colors:outline ${index === current ? 'w-5 bg-primary' : 'w-1.5 bg-input/40'}`}
      />
    ))}
  </div>
)
