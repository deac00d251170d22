/*
 * Shows a track's name with a button for each of its flags and a menu to move it, close its gaps
 * or remove it. It keeps no state of its own: a press hands a document function and the track's id
 * to `actions.edit`, and the new track comes back as a prop. Buttons repeat the track's name in
 * their accessible label, since the same ones stand beside every lane.
 */
import {
  ArrowDown,
  ArrowUp,
  Ellipsis,
  Eye,
  EyeOff,
  Film,
  FoldHorizontal,
  Lock,
  LockOpen,
  Music,
  Trash2,
  Volume2,
  VolumeX,
} from 'lucide-react'
import { memo } from 'react'
import { useTranslation } from 'react-i18next'
import type { EditorTrack } from '../../../../common/editor'
import { Button } from '../../../kit/controls/Button'
import { Menu, MenuItem, MenuPopup, MenuSeparator, MenuTrigger } from '../../../kit/overlays/Menu'
import { useWork } from '../../../project/work'
import { closeGaps } from '../document/filmRow'
import { moveTrack, removeTrack, toggleTrackFlag } from '../document/tracks'
import { editorWork } from '../work/editorWork'
import { useTrackName } from './useTrackName'

/**
 * Both pairs are read at 0 while the flag is off and at 1 while it is on. The icon shows the state
 * and the key names what a press does: a locked track has a closed lock and the label `unlock`.
 * `as const` keeps the flags as literal names, so that `track[flag]` can be typed.
 */
const FLAGS = [
  { flag: 'hidden', icons: [Eye, EyeOff], keys: ['hide', 'show'] },
  { flag: 'locked', icons: [LockOpen, Lock], keys: ['lock', 'unlock'] },
  { flag: 'muted', icons: [Volume2, VolumeX], keys: ['mute', 'unmute'] },
] as const

interface TrackHeaderProps {
  track: EditorTrack
  /**
   * Turns off moving up, as `isLast` does moving down; a track that is alone has both and can't be
   * moved at all.
   */
  isFirst: boolean
  isLast: boolean
  /** In pixels. */
  height: number
}

/** What the user does with a lane as a whole. */
export const TrackHeader = memo(function TrackHeader(props: TrackHeaderProps) {
  // `memo` compares the props by identity, so an edit has to put a new track object in place of
  // the old one. A flag changed within the same object would not be drawn.
  const { track, isFirst, isLast, height } = props
  const { t } = useTranslation()
  const { actions } = useWork(editorWork)
  const Icon = track.kind === 'audio' ? Music : Film
  const name = useTrackName(track)
  return (
    <div className="flex flex-col justify-center gap-0.5 px-2" style={{ height }}>
      <span className="flex items-center gap-1.5 px-1 font-medium text-xs [&>svg]:size-3.5 [&>svg]:shrink-0 [&>svg]:text-muted-foreground">
        <Icon />
        <span className="truncate">{name}</span>
      </span>
      <div className="flex items-center">
        {FLAGS.map(({ flag, icons, keys }) => {
          // A song would be heard all the same.
          if (flag === 'hidden' && track.kind === 'audio') {
            // Keeps the room of the missing button, so that the next ones don't slide to the left
            // of those in the visual tracks.
            return <span key={flag} className="w-6" />
          }
          const isOn = track[flag]
          const FlagIcon = icons[isOn ? 1 : 0]
          const label = t(`videoEditor.timeline.${keys[isOn ? 1 : 0]}`)
          return (
            <Button
              key={flag}
              variant="ghost"
              size="icon-xs"
              title={label}
              aria-label={`${label}: ${name}`}
              className={isOn ? 'text-primary' : 'text-muted-foreground'}
              onClick={() => actions.edit(toggleTrackFlag, track.id, flag)}
            >
              <FlagIcon />
            </Button>
          )
        })}
        <Menu>
          <MenuTrigger
            render={
              <Button
                variant="ghost"
                size="icon-xs"
                title={t('videoEditor.topBar.more')}
                aria-label={`${t('videoEditor.topBar.more')}: ${name}`}
                className="ms-auto text-muted-foreground"
              />
            }
          >
            <Ellipsis />
          </MenuTrigger>
          <MenuPopup align="start">
            <MenuItem disabled={isFirst} onClick={() => actions.edit(moveTrack, track.id, -1)}>
              <ArrowUp />
              {t('videoEditor.timeline.moveUp')}
            </MenuItem>
            <MenuItem disabled={isLast} onClick={() => actions.edit(moveTrack, track.id, 1)}>
              <ArrowDown />
              {t('videoEditor.timeline.moveDown')}
            </MenuItem>
            <MenuItem disabled={track.locked} onClick={() => actions.edit(closeGaps, track.id)}>
              <FoldHorizontal />
              {t('videoEditor.timeline.removeGaps')}
            </MenuItem>
            <MenuSeparator />
            <MenuItem variant="destructive" onClick={() => actions.edit(removeTrack, track.id)}>
              <Trash2 />
              {t('videoEditor.timeline.removeTrack')}
            </MenuItem>
          </MenuPopup>
        </Menu>
      </div>
    </div>
  )
})
