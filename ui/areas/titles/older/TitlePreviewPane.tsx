/*
 * Shows the title over a still picture of the selected video, with a switch for the animation. The
 * design goes through a deferred value, so typing stays quick while the preview catches up. The
 * picture comes from the host by a query of its own, and the title is drawn without waiting for
 * it.
 */
import { useQuery } from '@tanstack/react-query'
import { useDeferredValue, useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { z } from 'zod'
import { invokeExtractSourceFrame } from '../../../client/ipcClient'
import { describeError, logError, reportError } from '../../../client/logging'
import { freshQueryOptions } from '../../../client/queryClient'
import { Label } from '../../../kit/controls/Label'
import { Spinner } from '../../../kit/controls/Spinner'
import { Switch } from '../../../kit/controls/Switch'
import { prefersLessMotion } from '../../../kit/prefersLessMotion'
import { recall, remember } from '../../../kit/remember'
import { useFontLoads } from '../../../timeline/text/useFontLoads'
import { TitlePreview } from '../preview/TitlePreview'
import { timedFor } from '../work/videoTimes'
import { useTitleWorkflow } from '../workflow/titleWorkflow'
import { TitleCard } from './TitleCard'

const ANIMATE_KEY = 'quorvane:auto-thumbnail-animate-preview'
/**
 * Nearly 9:16, as 300 × 16 / 9 is 533.3. The box and TitlePreview both take these numbers, so
 * change the two together.
 */
const WIDTH = 300
const HEIGHT = 533

/** The selected video with its title. */
export function TitlePreviewPane() {
  const { t } = useTranslation()
  const { selectedVideo, selectedConfig, templateId } = useTitleWorkflow().state
  const secs = selectedVideo?.durationSec ?? null
  // Keeps the same object until the template, the config or the length changes. useDeferredValue
  // compares by identity, so a new object on each render would cause a further render every time.
  const title = useMemo(
    () => ({ templateId, config: timedFor(selectedConfig, secs) }),
    [templateId, selectedConfig, secs],
  )
  // May lag behind title. The preview takes its key from here and not from templateId, so that key
  // and content belong to the same template.
  const shown = useDeferredValue(title)
  const frame = useSourceFrame(selectedVideo?.path)
  // Plays unless 'false' is stored or the user prefers less motion; with nothing stored, null !==
  // 'false' lets it play. This is read once per mount, and the parent mounts the pane anew for
  // each video.
  const [animate, setAnimate] = useState(
    () => recall(ANIMATE_KEY, z.string().nullable()) !== 'false' && !prefersLessMotion(),
  )
  useFontLoads()
  return (
    <TitleCard title={t('autoThumbnail.previewTitle')} className="-top-5 sticky max-lg:static">
      <div
        className="relative forced-color-adjust-none justify-self-center overflow-hidden rounded-lg border [background:repeating-conic-gradient(#2a2a2a_0_25%,#1f1f1f_0_50%)_0_0/48px_48px]"
        style={{ width: WIDTH, height: HEIGHT }}
      >
        {frame.data && (
          <img src={frame.data} alt="" className="absolute inset-0 size-full object-cover" />
        )}
        <TitlePreview
          key={shown.templateId} // another one begins anew
          title={shown}
          withSamples
          isPlaying={animate}
          width={WIDTH}
          height={HEIGHT}
        />
        {frame.isLoading && (
          <div className="absolute inset-0 flex items-center justify-center gap-2 bg-background/60 text-sm backdrop-blur-sm">
            <Spinner />
            {t('autoThumbnail.previewSourceLoading')}
          </div>
        )}
      </div>
      <Label className="justify-self-center">
        <Switch
          checked={animate}
          onCheckedChange={(isOn) => {
            setAnimate(isOn)
            // Stored as 'true' or 'false', the form that the starting value is compared with.
            // Without this the choice would be lost on selecting another video.
            remember(ANIMATE_KEY, String(isOn))
          }}
        />
        {t('autoThumbnail.previewAnimate')}
      </Label>
    </TitleCard>
  )
}

/** The first picture of a video; empty where there is none. */
const useSourceFrame = (path?: string) =>
  useQuery({
    queryKey: ['source-frame', path],
    // The fallback path only satisfies the type, since enabled holds the query back while path is
    // undefined. The option after freshQueryOptions has to stay there to win over one of the same
    // name.
    queryFn: () =>
      invokeExtractSourceFrame({ input_path: path ?? '' }).catch((error) => {
        // A failure is logged and reported here and then turned into a result. The query thus
        // counts as successful, isn't tried again for it, and the title shows without a picture.
        logError(`[source_frame_extract_failed] ${describeError(error)}`)
        reportError('source_frame_extract_failed', error)
        return ''
      }),
    enabled: path !== undefined,
    ...freshQueryOptions,
    refetchOnWindowFocus: false,
  })
