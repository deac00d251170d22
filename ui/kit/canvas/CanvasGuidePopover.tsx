/*
 * Renders an icon button that opens a popover with instructions for moving around on the canvas.
 * The content comes from a constant table of sections, each with a title and its steps, which the
 * component maps to headings and lists. The titles and step texts are the last part of a
 * translation key and also serve as React keys, so they have to be unique within their list and
 * exist among the translations. The component holds no open state of its own but leaves that to
 * the popover.
 */
import { ControlButton } from '@xyflow/react'
import {
  CircleQuestionMark,
  Diff,
  Hand,
  LockKeyhole,
  Maximize,
  Mouse,
  MousePointerClick,
  Touchpad,
} from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { Popover, PopoverPopup, PopoverTrigger } from '../overlays/Popover'

/** Texts are those of `workflow.canvasGuide`. */
export const CANVAS_GUIDE_SECTIONS = [
  {
    title: 'mouse',
    steps: [
      { text: 'mousePan', Icon: Hand },
      { text: 'mouseZoom', Icon: Mouse },
      { text: 'mouseDouble', Icon: MousePointerClick },
    ],
  },
  {
    title: 'trackpad',
    steps: [
      { text: 'padPan', Icon: Hand },
      { text: 'padZoom', Icon: Touchpad },
      { text: 'padDouble', Icon: MousePointerClick },
    ],
  },
  {
    title: 'buttons',
    steps: [
      { text: 'zoomButtons', Icon: Diff },
      { text: 'fit', Icon: Maximize },
      { text: 'zoomLock', Icon: LockKeyhole },
    ],
  },
] as const

/** How to move around, in all ways. */
export function CanvasGuidePopover() {
  const { t } = useTranslation()
  // The button shows just an icon, so this text is its tooltip and accessible name, and also names
  // and heads the popup.
  const title = t('workflow.canvasGuide.title')
  return (
    <Popover>
      <PopoverTrigger render={<ControlButton title={title} aria-label={title} />}>
        <CircleQuestionMark />
      </PopoverTrigger>
      <PopoverPopup side="right" align="end" sideOffset={12} className="w-80" aria-label={title}>
        <div className="grid gap-4">
          <h2 className="font-heading font-semibold text-base">{title}</h2>
          {CANVAS_GUIDE_SECTIONS.map((section) => (
            <section key={section.title} className="grid gap-1.5">
              <h3 className="font-medium text-sm">{t(`workflow.canvasGuide.${section.title}`)}</h3>
              <ul className="grid gap-1.5 text-muted-foreground text-sm">
                {section.steps.map(({ text, Icon }) => (
                  <li key={text} className="flex gap-2">
                    <Icon aria-hidden className="mt-0.5 size-4 shrink-0" />
                    {t(`workflow.canvasGuide.${text}`)}
                  </li>
                ))}
              </ul>
            </section>
          ))}
        </div>
      </PopoverPopup>
    </Popover>
  )
}
