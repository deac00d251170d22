import { useTranslation } from 'react-i18next'
import type { EditorTrack } from '../../../../common/editor'
import { trackNumber } from '../document/tracks'

/** What the user knows a lane by. */
export function useTrackName(track: EditorTrack): string {
  const { t } = useTranslation()
  return `${t(`videoEditor.timeline.${track.kind}Track`)} ${trackNumber(track)}`
}
