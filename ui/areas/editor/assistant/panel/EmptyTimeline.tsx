/*
 * Shows a box as long as the document has no clips, with one button that depends on the library:
 * if there are pictures, it lays them out on the timeline, otherwise it opens the media panel. It
 * counts on its parent element being the container in which the focus should land afterwards.
 */
import { Film, Upload } from 'lucide-react'
import { useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { Button } from '../../../../kit/controls/Button'
import { focusFirstControl } from '../../../../kit/focusFirstControl'
import { useWork } from '../../../../project/work'
import { openPanel } from '../../work/editorView'
import { editorWork, useEditorDocument } from '../../work/editorWork'
import { layOutLibrary, picturesOf } from '../work/layOutLibrary'

/** Before there is a video, the assistant has next to nothing to change. One press begins it. */
export function EmptyTimeline() {
  const { t } = useTranslation()
  const { actions } = useWork(editorWork)
  const isEmpty = useEditorDocument(({ clips }) => clips.length === 0)
  const count = useEditorDocument((document) => picturesOf(document).length)
  const place = useRef<HTMLDivElement>(null)
  if (!isEmpty) return null

  function layOut() {
    // Has to be read before the edit: with clips in the document this component renders null, and
    // the ref no longer leads to the panel.
    const panel = place.current?.parentElement ?? null
    actions.edit(layOutLibrary)
    // Waits until React has rendered the change, so that the first control found is one that
    // stays.
    setTimeout(() => focusFirstControl(panel)) // this button has gone
  }
  return (
    <div
      ref={place}
      className="grid grid-cols-1 gap-3 rounded-xl border border-primary border-dashed p-3 text-sm"
    >
      <p>{t(`videoEditor.aiPanel.${count > 0 ? 'emptyTimeline' : 'emptyLibrary'}`)}</p>
      {count > 0 ? (
        <Button className="h-auto min-h-8 whitespace-normal sm:h-auto" onClick={layOut}>
          <Film />
          {t('videoEditor.aiPanel.layOut', { count })}
        </Button>
      ) : (
        <Button onClick={() => openPanel('media')}>
          <Upload />
          {t('videoEditor.media.importCta')}
        </Button>
      )}
    </div>
  )
}
