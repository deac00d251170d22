import { Pencil, Trash2 } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { hasKeptPart, outputSize } from '../../../../common/sceneEdits'
import { CANVAS_LIST } from '../../../kit/canvas/markers'
import { focusNode } from '../../../kit/canvas/useLeadToStep'
import { FileName } from '../../../kit/content/FileName'
import { Button } from '../../../kit/controls/Button'
import { Spinner } from '../../../kit/controls/Spinner'
import { baseName } from '../../../kit/format'
import { Confirmation } from '../../../kit/overlays/Confirmation'
import { LazyThumbnail } from '../../../media/LazyThumbnail'
import { formatTimecode } from '../../../timeline/times'
import type { SceneVideo } from '../sceneVideo'
import { VideoStatus } from './VideoStatus'
import { isEdited, useSceneWorkflow } from './sceneWorkflow'

export function SceneVideoList() {
  const { t } = useTranslation()
  const { state, actions, openEditor } = useSceneWorkflow()
  const [removed, setRemoved] = useState<SceneVideo | null>(null)
  const [isAsking, setAsking] = useState(false)

  function remove(video: SceneVideo) {
    if (isEdited(video)) {
      setRemoved(video)
      setAsking(true)
    } else {
      focusNeighbour()
      actions.handleRemoveVideo(video.path)
    }
  }
  return null
}
