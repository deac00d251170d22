/*
 * Shows the switch for soft changes and, while its model is not ready, the offer to download that
 * model. The offer appears when the user has asked for it, when the setting is already on, or when
 * a download has begun or failed. Once the model is ready, the offer turns the setting on by
 * itself.
 */
import { useId, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Label } from '../../../kit/controls/Label'
import { Switch } from '../../../kit/controls/Switch'
import { ModelOffer } from '../../../media/ModelOffer'
import { usePublicModel } from '../../../media/publicModels'
import { useLaterWork } from '../../../project/work'
import { sceneWork, useSceneDetectorStore } from '../work/sceneWork'

/** Whether cuts are looked for in soft changes too. Without the model for that, it offers to download it. */
export function SoftChangesField() {
  const { t } = useTranslation()
  // Looked up again when the download ends, as the work may be gone by then; in that case nothing
  // is changed.
  const laterWork = useLaterWork(sceneWork)
  const { state, actions } = useSceneDetectorStore()
  const model = usePublicModel('softCuts')
  const [isAsked, ask] = useState(false)
  const id = useId()
  const { softChanges } = state
  const isReady = model?.status === 'ready'
  /** A download goes on while this is closed, and may fail. */
  const isBegun = model && (model.share !== null || model.problem)

  function choose(isOn: boolean) {
    // Turning off works without the model; turning on needs it.
    if (isReady || softChanges) actions.handleSoftChangesChange(isOn)
    // With the model missing and the setting off, a press shows the offer and the next one hides
    // it. The switch stays off, since it shows the stored setting.
    ask(!isReady && !softChanges && !isAsked)
  }
  return (
    <div className="grid gap-3">
      <div className="flex items-start justify-between gap-3">
        <div className="grid gap-1">
          <Label htmlFor={id}>{t('sceneDetector.softChanges')}</Label>
          <p id={`${id}-hint`} className="text-muted-foreground text-xs">
            {t('sceneDetector.softChangesHint')}
          </p>
        </div>
        <Switch
          id={id}
          checked={softChanges}
          onCheckedChange={choose}
          disabled={!model}
          aria-describedby={`${id}-hint`}
        />
      </div>
      {!isReady && (softChanges || isAsked || isBegun) && (
        <ModelOffer
          model="softCuts"
          action={t('sceneDetector.getSoftChanges')}
          unusable={t('sceneDetector.softChangesUnusable')}
          onReady={() => laterWork()?.actions.handleSoftChangesChange(true)}
        >
          {t('sceneDetector.softChangesOffer')}
        </ModelOffer>
      )}
    </div>
  )
}
