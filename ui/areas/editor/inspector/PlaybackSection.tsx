/*
 * Offers two toggles for one clip, one for playing backwards and one for holding a still frame,
 * and turns each press into an edit of the shared document. The pressed states are read from the
 * clip itself and not kept here, so they follow changes made elsewhere too. Freezing uses the
 * moment at which the clock stands when the toggle is pressed.
 */
import { Rewind, Snowflake } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import type { EditorClip } from '../../../../common/editor'
import { Toggle } from '../../../kit/controls/Toggle'
import { useWork } from '../../../project/work'
import { freezeAt, toggleReverse, unfreeze } from '../document/cutClips'
import { isVisualClip } from '../document/editorDocument'
import { editorWork, useEditorDocument } from '../work/editorWork'
import { InspectorSection } from './InspectorSection'

/** A clip can be shown backwards, or stand still. */
export function PlaybackSection({ clip }: { clip: EditorClip }) {
  const { t } = useTranslation()
  // The clock's time is read in the handler and not while rendering, so the section needn't follow
  // the clock as it runs.
  const { actions, clock } = useWork(editorWork)
  // Where this is false, the hint takes its `sound` context and the freeze toggle is left out,
  // while the reverse toggle stays.
  const isSeen = useEditorDocument((document) => isVisualClip(document, clip))
  return (
    <InspectorSection
      title={t('videoEditor.playbackSection.title')}
      hint={t('videoEditor.playbackSection.hint', { context: isSeen ? undefined : 'sound' })}
    >
      <div className="flex flex-wrap gap-2">
        <Toggle
          variant="outline"
          size="sm"
          pressed={clip.reverse ?? false}
          onPressedChange={() => actions.edit(toggleReverse, clip.id)}
        >
          <Rewind />
          {t('videoEditor.playbackSection.reverse')}
        </Toggle>
        {isSeen && (
          <Toggle
            variant="outline"
            size="sm"
            pressed={clip.freeze !== undefined}
            onPressedChange={(isFrozen) =>
              isFrozen
                ? actions.edit(freezeAt, clip.id, clock.currentTime)
                : actions.edit(unfreeze, clip.id)
            }
          >
            <Snowflake />
            {t('videoEditor.playbackSection.freeze')}
          </Toggle>
        )}
      </div>
    </InspectorSection>
  )
}
