/*
 * Lets the user choose how large the player shows the video. The steps come from
 * PLAYER_ZOOM_STEPS; the chosen one goes into playerLook, from which PlayerView sizes its frame.
 */
import { useAtom } from '@xstate/store-react'
import { useTranslation } from 'react-i18next'
import { Button } from '../../../kit/controls/Button'
import {
  Menu,
  MenuPopup,
  MenuRadioGroup,
  MenuRadioItem,
  MenuTrigger,
} from '../../../kit/overlays/Menu'
import { changePlayerLook, PLAYER_ZOOM_STEPS, playerLook } from '../work/editorView'

/**
 * Doesn't round: 1.5 gives 150%, but 1.1 would give 110.00000000000001%, so a step has to multiply
 * cleanly.
 */
const percent = (zoom: number) => `${zoom * 100}%`

/**
 * Step 1 is also labelled as the one that fits, since the frame then just fills its space.
 */
export function PlayerZoomMenu() {
  const { t } = useTranslation()
  const { zoom } = useAtom(playerLook)
  return (
    <Menu>
      <MenuTrigger
        render={<Button variant="ghost" size="sm" />}
        aria-label={`${t('videoEditor.player.zoom')}: ${percent(zoom)}`}
      >
        {percent(zoom)}
      </MenuTrigger>
      <MenuPopup side="top">
        <MenuRadioGroup value={zoom} onValueChange={(next) => changePlayerLook({ zoom: next })}>
          {PLAYER_ZOOM_STEPS.map((step) => (
            <MenuRadioItem key={step} value={step} closeOnClick>
              {step === 1 ? `${t('videoEditor.player.fit')} · ${percent(step)}` : percent(step)}
            </MenuRadioItem>
          ))}
        </MenuRadioGroup>
      </MenuPopup>
    </Menu>
  )
}
