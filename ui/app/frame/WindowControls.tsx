/*
 * Draws the minimize, maximize and close buttons and passes their clicks to the host. The middle
 * button sends the same call in both states; its label and icon change only when the host, asked
 * again after a resize, gives a new answer.
 */
import { Copy, Minus, Square, X } from 'lucide-react'
import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import {
  invokeWinClose,
  invokeWinIsMaximized,
  invokeWinMaximize,
  invokeWinMinimize,
  onWinResized,
} from '../../client/ipcClient'
import { Button } from '../../kit/controls/Button'

export function WindowControls() {
  const { t } = useTranslation()
  const isMaximized = useIsMaximized()
  return (
    <div className="flex gap-1.5">
      <Button
        size="icon-sm"
        variant="outline"
        aria-label={t('windowControls.minimize')}
        onClick={() => invokeWinMinimize()}
      >
        <Minus />
      </Button>
      <Button
        size="icon-sm"
        variant="outline"
        aria-label={isMaximized ? t('windowControls.restore') : t('windowControls.maximize')}
        onClick={() => invokeWinMaximize()}
      >
        {isMaximized ? <Copy className="-scale-x-100" /> : <Square />}
      </Button>
      <Button
        size="icon-sm"
        variant="destructive-outline"
        aria-label={t('windowControls.close')}
        onClick={() => invokeWinClose()}
      >
        <X />
      </Button>
    </div>
  )
}

/** The host alone knows, for the system also resizes windows. */
function useIsMaximized() {
  // False until the first answer arrives, so the button starts out as "maximize".
  const [isMaximized, setMaximized] = useState(false)
  useEffect(() => {
    const ask = async () => setMaximized(await invokeWinIsMaximized())
    // A window that is already maximized sends no resize event on mounting, so the state is asked
    // for once at the start.
    ask()
    // What the subscription returns becomes the effect's cleanup and ends the listening on
    // unmount.
    return onWinResized(ask)
  }, [])
  return isMaximized
}
