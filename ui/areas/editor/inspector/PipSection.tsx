/*
 * Shows a button for each corner that moves a clip there as a small picture. A press lets
 * pipPlacement work out a transform from the clip, its asset and the corner, and stores it in one
 * edit. The corner itself is not stored, so no button shows as chosen.
 */
import { ArrowDownLeft, ArrowDownRight, ArrowUpLeft, ArrowUpRight } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import type { EditorClip } from '../../../../common/editor'
import { IconAction } from '../../../kit/controls/IconAction'
import { useWork } from '../../../project/work'
import { PIP_CORNERS, type PipCorner, pipPlacement } from '../document/clipPlace'
import { changeClip, findAsset } from '../document/editorDocument'
import { editorWork, useEditorDocument } from '../work/editorWork'
import { InspectorSection } from './InspectorSection'

/**
 * Each corner in PIP_CORNERS needs an icon under the same name, which also ends its label key. The
 * order of the buttons comes from PIP_CORNERS, not from here.
 */
const ICONS = {
  pipTopLeft: ArrowUpLeft,
  pipTopRight: ArrowUpRight,
  pipBottomLeft: ArrowDownLeft,
  pipBottomRight: ArrowDownRight,
}

/** Makes a clip small, in a corner of what lies below it. */
export function PipSection({ clip }: { clip: EditorClip }) {
  const { t } = useTranslation()
  const { actions } = useWork(editorWork)
  const asset = useEditorDocument((document) => findAsset(document, clip.assetId))
  // The placement is worked out with the asset, so without one there is nothing to offer.
  if (!asset) return null
  return (
    <InspectorSection title={t('videoEditor.inspector.pipSection')}>
      <div className="flex gap-1">
        {(Object.keys(PIP_CORNERS) as PipCorner[]).map((corner) => {
          const Icon = ICONS[corner]
          return (
            <IconAction
              key={corner}
              label={t(`videoEditor.inspector.${corner}`)}
              onClick={() =>
                actions.edit(changeClip, clip.id, (own) => ({
                  ...own,
                  transform: pipPlacement(own, asset, corner),
                }))
              }
            >
              <Icon />
            </IconAction>
          )
        })}
      </div>
    </InspectorSection>
  )
}
