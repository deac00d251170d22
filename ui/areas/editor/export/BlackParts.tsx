import { TriangleAlert } from 'lucide-react'
import type { MouseEvent } from 'react'
import { useTranslation } from 'react-i18next'
import { Alert, AlertDescription } from '../../../kit/content/Alert'
import { Button } from '../../../kit/controls/Button'
import { focusFirstControl } from '../../../kit/focusFirstControl'
import { useWork } from '../../../project/work'
import { formatClockTime } from '../../../timeline/times'
import { blackParts, closeBlackGaps, isLessBlack, withAllLanes } from '../document/blackParts'
import type { EditorDocument } from '../document/editorDocument'
import { videoEndSec } from '../document/shownClips'
import { endMusic } from '../document/sounds'
import { editorWork, useEditorDocument } from '../work/editorWork'

/**
 * Says where the video is black. Nobody sees that before they post it: a gap of a few frames, or a song that goes on
 * for minutes after the last picture.
 */
export function BlackParts() {
  const { t } = useTranslation()
  const { actions } = useWork(editorWork)
  const all = useEditorDocument((document) => document)
  const places = usePlaces(all)
  if (!places) return null

  const hasGaps = closeBlackGaps(all) !== all
  const hasMusic = isLessBlack(endMusic(all), all)
  const isHidden = isLessBlack(withAllLanes(all), all)
  function edit({ currentTarget }: MouseEvent, change: typeof endMusic) {
    const dialog = currentTarget.closest('[role=dialog]')
    actions.edit(change)
    // Once this button has gone, the dialog itself takes the focus with the next frame.
    setTimeout(() => requestAnimationFrame(() => focusFirstControl(dialog)))
  }
  return (
    <Alert variant="warning">
      <TriangleAlert />
      <AlertDescription className="items-start text-foreground">
        {t('videoEditor.blackParts.told', { places })}
        {hasGaps && (
          <Button size="sm" variant="outline" onClick={(event) => edit(event, closeBlackGaps)}>
            {t('videoEditor.timeline.removeGaps')}
          </Button>
        )}
        {hasMusic && (
          <Button size="sm" variant="outline" onClick={(event) => edit(event, endMusic)}>
            {t('videoEditor.blackParts.endMusic')}
          </Button>
        )}
        {!hasGaps && !hasMusic && (
          <span>{t(`videoEditor.blackParts.${isHidden ? 'hidden' : 'add'}`)}</span>
        )}
      </AlertDescription>
    </Alert>
  )
}

/** So many are told one by one, and of more only the first. */
const MOST_TOLD = 4

/** As in "00:03, 00:05-00:07, 00:13 to the end"; null where the video is nowhere black. */
function usePlaces(document: EditorDocument): string | null {
  const { t } = useTranslation()
  const parts = blackParts(document)
  if (parts.length === 0) return null
  const told = parts.length > MOST_TOLD ? parts.slice(0, MOST_TOLD - 1) : parts
  const places = told
    .map(({ startSec, endSec }) => {
      const from = formatClockTime(startSec)
      if (endSec === videoEndSec(document)) return t('videoEditor.blackParts.toEnd', { from })
      return endSec - startSec < 1 ? from : `${from}-${formatClockTime(endSec)}`
    })
    .join(', ')
  const others = parts.length - told.length
  return others > 0 ? t('videoEditor.blackParts.others', { places, others }) : places
}
