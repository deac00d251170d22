/*
 * Draws the dialog that offers an update, follows its download and tells of a failed installation.
 * It keeps no state of its own: the props decide what it shows, and its buttons call back. While
 * an installation runs, the progress takes the place of the "Later" button and the other button is
 * disabled, so the user can't dismiss the dialog then.
 */
import { CircleAlert, RotateCcw } from 'lucide-react'
import { useRef } from 'react'
import { useTranslation } from 'react-i18next'
import type { AppUpdateState } from '../../client/appUpdate'
import { Fan } from '../../kit/brand/Fan'
import { ScrollArea } from '../../kit/content/ScrollArea'
import { Button } from '../../kit/controls/Button'
import { Progress } from '../../kit/controls/Progress'
import { Spinner } from '../../kit/controls/Spinner'
import {
  AlertDialog,
  AlertDialogDescription,
  AlertDialogFooter,
  AlertDialogPopup,
  AlertDialogTitle,
} from '../../kit/overlays/AlertDialog'
import { parseReleaseNotes } from './parseReleaseNotes'
import { useLostKeys } from './useLostKeys'

export interface UpdateDialogProps
  extends Pick<AppUpdateState, 'open' | 'isInstalling' | 'download'> {
  version: string | null
  notes: string | null
  /** The last installation failed. */
  error: boolean
  onCancel(): void
  /**
   * Serves the first attempt and the retry alike.
   */
  onUpdate(): void
}

/** Closes by its buttons only. */
export function UpdateDialog({ open, version, notes, error, ...props }: UpdateDialogProps) {
  const { isInstalling, download, onCancel, onUpdate } = props
  const { t } = useTranslation()
  const popup = useRef<HTMLDivElement>(null)
  useLostKeys(popup, open)
  // A retry hides the last failure as soon as it runs, even if `error` is still set.
  const hasFailed = error && !isInstalling
  // Tells the two phases apart, while installing and after a failure: 5 of 10 is still a download,
  // 10 of 10 means that the installation itself was under way. Without any progress it counts as a
  // download.
  const isDownloaded = download !== null && download.received === download.total
  return (
    <AlertDialog open={open}>
      {/* It comes unasked, and whoever is typing then must not press one of its buttons. */}
      <AlertDialogPopup ref={popup} initialFocus={popup}>
        {hasFailed ? <FailureBand /> : <FanBand />}
        <div className="grid shrink-0 gap-1 px-6 pt-5 pb-3">
          <AlertDialogTitle>{t(hasFailed ? 'update.errorTitle' : 'update.title')}</AlertDialogTitle>
          {version && <p className="text-muted-foreground text-sm">v{version}</p>}
        </div>
        <ScrollArea scrollFade className="h-auto max-h-50">
          <AlertDialogDescription render={<div />} className="px-6">
            {hasFailed ? (
              t(isDownloaded ? 'update.installError' : 'update.error')
            ) : (
              <ReleaseNotes version={version} notes={notes} />
            )}
          </AlertDialogDescription>
        </ScrollArea>
        <AlertDialogFooter variant="bare" className="grid shrink-0 grid-cols-2 items-center pt-5">
          {isInstalling ? (
            <DownloadProgress download={download} />
          ) : (
            <Button variant="outline" onClick={onCancel}>
              {t('update.later')}
            </Button>
          )}
          <Button onClick={onUpdate} disabled={isInstalling}>
            {isInstalling && <Spinner />}
            {hasFailed && <RotateCcw />}
            {isInstalling
              ? t(isDownloaded ? 'update.installing' : 'update.downloading')
              : t(hasFailed ? 'update.retry' : 'update.updateNow')}
          </Button>
        </AlertDialogFooter>
      </AlertDialogPopup>
    </AlertDialog>
  )
}

/** In a low window the text and the buttons go first. */
const BAND = 'h-75 min-h-0 shrink-1000 rounded-t-[inherit]'

const FanBand = () => (
  <div className={`${BAND} overflow-hidden bg-primary`}>
    {/* Opens to both sides of the middle. */}
    <div className="fan-stage [&_.fan-blade]:left-[calc(50%-var(--width)/2)] [&_.fan-blade]:[--lean:-43.5deg]">
      <Fan />
    </div>
  </div>
)

/**
 * Keeps its own colours in forced-colours mode, where the browser would otherwise replace them.
 */
const FailureBand = () => (
  <div
    className={`${BAND} relative forced-color-adjust-none bg-destructive bg-[repeating-radial-gradient(circle_at_50%_32px,transparent_0_64px,rgb(255_255_255/8%)_64px_128px)]`}
  >
    <CircleAlert
      aria-hidden
      className="-translate-x-1/2 -translate-y-1/4 absolute top-0 left-1/2 size-32 rounded-full bg-destructive text-white"
    />
  </div>
)

function ReleaseNotes({ version, notes }: Pick<UpdateDialogProps, 'version' | 'notes'>) {
  const { t } = useTranslation()
  const lines = parseReleaseNotes(notes)
  // Notes may be null or hold nothing but markers and version lines; a general sentence then
  // stands in for the empty list.
  if (lines.length === 0) return t('update.description', { version: version ?? '' })
  return (
    <ol className="grid list-decimal gap-1 ps-5">
      {lines.map((line, index) => (
        <li key={String(index)}>{line}</li>
      ))}
    </ol>
  )
}

function DownloadProgress({ download }: Pick<UpdateDialogProps, 'download'>) {
  const { t } = useTranslation()
  // Before the first progress arrives, the empty element holds the left column of the footer's
  // grid, so that the button stays on the right.
  if (!download) return <span />
  const { received, total } = download
  // A total of 0 is passed on as it is instead of being divided by; 5 of 10 gives 50.
  return <Progress value={total && (received / total) * 100} aria-label={t('update.downloading')} />
}
