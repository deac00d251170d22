/*
 * Draws a label between two buttons for turning pages, and leaves all state to its caller.
 */
import { useTranslation } from 'react-i18next'
import { Button } from '../../../kit/controls/Button'

interface PagingProps {
  /** Says which page this is. */
  label: string
  /** Null while there is none. */
  onPrevious: (() => void) | null
  onNext: (() => void) | null
}

export function Paging({ label, onPrevious, onNext }: PagingProps) {
  const { t } = useTranslation()
  // A null handler both disables the button and makes the click do nothing. The wrapper also keeps
  // the click event from being passed to the handler.
  const turn = (text: string, onClick: PagingProps['onNext']) => (
    <Button variant="outline" size="sm" disabled={!onClick} onClick={() => onClick?.()}>
      {text}
    </Button>
  )
  return (
    <div className="flex items-center justify-center gap-3">
      {turn(t('tiktok.uploader.pagePrev'), onPrevious)}
      <span role="status" className="text-muted-foreground text-sm tabular-nums">
        {label}
      </span>
      {turn(t('tiktok.uploader.pageNext'), onNext)}
    </div>
  )
}
