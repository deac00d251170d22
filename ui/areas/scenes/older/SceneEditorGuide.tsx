/*
 * Explains the cut editor with a list of tips beside a small animated picture of a cut being
 * dragged. It does not keep whether it is open: both of its buttons call `onClose`, and the parent
 * takes it away. The animation starts when its element is mounted, through the ref function
 * `dragAbout`, and is cancelled when the element goes.
 */
import { Lightbulb, MousePointer2, X } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { Button } from '../../../kit/controls/Button'
import { IconAction } from '../../../kit/controls/IconAction'
import { prefersLessMotion } from '../../../kit/prefersLessMotion'

/**
 * Keys of the texts under `sceneDetector`, in the order in which they are listed. `as const` keeps
 * them literal, so that the translation key built from each stays a known one.
 */
const TIPS = ['guideSeek', 'guideSelect', 'guideDrag', 'guideDelete', 'guideAdd'] as const

/** Says how cuts are moved, added and removed. */
export function SceneEditorGuide({ onClose }: { onClose(): void }) {
  const { t } = useTranslation()
  return (
    <div className="grid gap-3 rounded-xl border border-info/32 bg-info/4 p-4 text-sm">
      <div className="flex items-center gap-2 font-medium">
        <Lightbulb aria-hidden className="size-4 text-info" />
        <h3 className="grow">{t('sceneDetector.guideTitle')}</h3>
        <IconAction size="icon-sm" label={t('sceneDetector.guideDismiss')} onClick={onClose}>
          <X />
        </IconAction>
      </div>
      <div className="flex flex-wrap items-center gap-6">
        <Demonstration />
        <ul className="grid list-disc gap-1 ps-4">
          {TIPS.map((tip) => (
            <li key={tip}>{t(`sceneDetector.${tip}`)}</li>
          ))}
        </ul>
      </div>
      <div className="flex flex-wrap items-center justify-between gap-2">
        <p className="text-muted-foreground text-xs">{t('sceneDetector.guideNote')}</p>
        <Button size="sm" variant="outline" onClick={onClose}>
          {t('sceneDetector.guideDismiss')}
        </Button>
      </div>
    </div>
  )
}

/** A cut that is dragged there and back, a few times. */
const Demonstration = () => (
  <div
    aria-hidden
    className="relative mt-5 h-16 w-52.5 forced-color-adjust-none rounded-lg bg-[repeating-linear-gradient(90deg,var(--muted)_0_26px,var(--border)_26px_27px)] max-sm:hidden"
  >
    <div
      ref={dragAbout}
      className="absolute inset-y-0 left-0 rounded-s-lg border-primary border-e-2 bg-primary/24"
      style={{ width: '34%' }}
    >
      <span className="absolute -top-5 right-0 translate-x-1/2 text-xs tabular-nums">0:03</span>
      <MousePointer2 className="absolute right-0 bottom-1 size-4 translate-x-3/4 fill-foreground" />
    </div>
  </div>
)

/**
 * Used as a ref and declared outside the component, so it is the same function on each render. One
 * made during rendering would be called anew every time and start the animation over.
 */
function dragAbout(scene: HTMLElement | null) {
  // For users who prefer less motion the picture stands still at the 34% of its inline style.
  if (!scene || prefersLessMotion()) return
  // Each round begins and ends at that same 34%, so nothing jumps between rounds or after the
  // fifth, 17 seconds in. The easing applies to a whole round, so the offsets are shares of its
  // eased progress, not of the clock; the middle is the same in both, and 66% is reached after 1.7
  // seconds.
  const motion = scene.animate(
    [
      { width: '34%' },
      { width: '34%', offset: 0.12 },
      { width: '66%', offset: 0.5 },
      { width: '66%', offset: 0.62 },
      { width: '34%' },
    ],
    { duration: 3400, easing: 'ease-in-out', iterations: 5 },
  )
  return () => motion.cancel()
}
