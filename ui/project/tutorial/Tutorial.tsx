import { CirclePlay } from 'lucide-react'
import { type ReactElement, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { z } from 'zod'
import type { Language } from '../../i18n/i18n'
import { Button } from '../../kit/controls/Button'
import { PresetToggleGroup } from '../../kit/controls/PresetToggleGroup'
import {
  Dialog,
  DialogDescription,
  DialogFooter,
  DialogHeader,
  DialogPanel,
  DialogPopup,
  DialogTitle,
  DialogTrigger,
} from '../../kit/overlays/Dialog'
import { recall, remember } from '../../kit/remember'
import { trackEvent } from '../../online/trackEvent'
import { TutorialSteps } from './TutorialSteps'

/**
 * The folder of the tutorial videos, set when the page is built. It holds a file for each workflow
 * and language, such as "video-workflow-vi.mp4", and "general-vi.mp4" and "general-en.mp4".
 */
const TUTORIAL_VIDEOS: string | undefined = import.meta.env.VITE_TUTORIAL_VIDEOS

const LANGUAGE_KEY = 'quorvane:tutorial-language'

interface TutorialDialogProps {
  /** The element that opens it. */
  triggerRender: ReactElement
  /** Such as `video-workflow`; without one, the tutorial is about the whole application. */
  workflow?: string
}

export function TutorialDialog({ triggerRender, workflow }: TutorialDialogProps) {
  const { t, i18n } = useTranslation()
  const [open, setOpen] = useState(false)
  const [language, setLanguage] = useState(() =>
    recall(LANGUAGE_KEY, z.enum(['vi', 'en']).catch(i18n.language as Language)),
  )
  const subject = workflow ?? 'general'

  const show = () => {
    setOpen(true)
    trackEvent('tutorial_opened', { workflow: subject })
  }
  const choose = (chosen: Language) => {
    remember(LANGUAGE_KEY, chosen)
    setLanguage(chosen)
  }
  return (
    <Dialog open={open} onOpenChange={(wanted) => wanted && show()}>
      <DialogTrigger render={triggerRender} />
      <DialogPopup
        showCloseButton={false}
        // As wide as a 16:9 video may be that leaves room for what is above and below it.
        className="w-[min(94vw,(92vh-11rem)*16/9)] max-w-none"
      >
        <DialogHeader className="items-start justify-between gap-4 py-4 sm:flex-row sm:items-center">
          <div className="grid gap-2">
            <DialogTitle>{t('tutorial.title')}</DialogTitle>
            <DialogDescription>{t('tutorial.description')}</DialogDescription>
          </div>
          {workflow && (
            <PresetToggleGroup
              className="shrink-0"
              value={language}
              presets={[
                { value: 'vi', label: t('tutorial.voiceVi') },
                { value: 'en', label: t('tutorial.voiceEn') },
              ]}
              onSelect={choose}
            />
          )}
        </DialogHeader>
        <TutorialVideo key={language} subject={subject} language={language} />
        <DialogFooter>
          <Button onClick={() => setOpen(false)}>{t('tutorial.ok')}</Button>
        </DialogFooter>
      </DialogPopup>
    </Dialog>
  )
}

/** Without a video, or when it can't be played, the same steps to read. */
function TutorialVideo({ subject, language }: { subject: string; language: Language }) {
  const [failed, setFailed] = useState(false)
  if (!TUTORIAL_VIDEOS || failed) {
    return (
      <DialogPanel>
        <TutorialSteps workflow={subject} language={language} />
      </DialogPanel>
    )
  }
  return (
    // biome-ignore lint/a11y/useMediaCaption: the videos come without captions
    <video
      src={`${TUTORIAL_VIDEOS}/${subject}-${language}.mp4`}
      className="aspect-video min-h-0 w-full bg-black"
      controls
      controlsList="nodownload"
      autoPlay
      onEnded={() => trackEvent('tutorial_completed', { workflow: subject })}
      onError={() => setFailed(true)}
    />
  )
}

export function TutorialButton({ workflow, className }: { workflow?: string; className?: string }) {
  const { t } = useTranslation()
  return (
    <TutorialDialog
      workflow={workflow}
      triggerRender={
        <Button variant="outline" size="sm" className={className}>
          <CirclePlay />
          {t(TUTORIAL_VIDEOS ? 'tutorial.cta' : 'tutorial.guide')}
        </Button>
      }
    />
  )
}
