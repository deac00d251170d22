/*
 * Lets the user fill the pools, choose the settings and ask for a number of videos. Whether that
 * is possible comes from two actors: the pools tell whether clips are missing or still being
 * examined, and the batch holds the estimated maximum. `useObstacle` puts both into one answer, on
 * which the button, the status text, the notice and the dialog depend.
 */
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { BackButton } from '../../../kit/controls/BackButton'
import { Button } from '../../../kit/controls/Button'
import {
  Card,
  CardAction,
  CardDescription,
  CardHeader,
  CardPanel,
  CardTitle,
} from '../../../kit/controls/Card'
import { selectEstimatable, unprobedItems } from '../work/pools'
import { LimitReasonNotice } from '../workflow/LimitReasonNotice'
import { missingFiles } from '../workflow/limitReason'
import { GENERATOR_SECTIONS } from '../workflow/sections'
import { useBatch, useMediaPool } from '../workflow/videoWorkflow'
import { GenerateCountDialog } from './GenerateCountDialog'
import { GeneratorSettings } from './GeneratorSettings'
import { SectionPools } from './SectionPools'

/** The clips and settings of the next batch. */
export function CreateView({ onBack }: { onBack(): void }) {
  const { t } = useTranslation()
  // Null and 0 differ: both disable the button and leave out the dialog, but at 0 the estimate is
  // done, so `LimitReasonNotice` is rendered.
  const max = useMax()
  const [isAsking, setAsking] = useState(false)
  return (
    <div className="grid grid-cols-1 gap-4">
      <BackButton onClick={onBack}>{t('processing.backToList')}</BackButton>
      <Card>
        <CardHeader>
          <CardTitle>
            <h2>{t('import.title')}</h2>
          </CardTitle>
          <CardDescription>{t('import.subtitle')}</CardDescription>
          <CardAction className="flex flex-wrap items-center justify-end gap-3">
            <Prospect />
            <Button disabled={!max} onClick={() => setAsking(true)}>
              {t('output.createButton')}
            </Button>
          </CardAction>
        </CardHeader>
        <CardPanel className="grid grid-cols-1 gap-4">
          {max !== null && <LimitReasonNotice />}
          <p className="text-muted-foreground text-sm">{t('import.allSectionsNote')}</p>
          <div className="grid grid-cols-1 items-start gap-4 lg:grid-cols-3">
            {GENERATOR_SECTIONS.map((section) => (
              <SectionPools key={section.key} section={section} />
            ))}
          </div>
        </CardPanel>
      </Card>
      <Card className="max-w-3xl">
        <CardHeader>
          <CardTitle>
            <h2>{t('review.settings')}</h2>
          </CardTitle>
          <CardDescription>{t('review.subtitle')}</CardDescription>
        </CardHeader>
        <CardPanel className="grid gap-5">
          <GeneratorSettings />
        </CardPanel>
      </Card>
      {max ? <GenerateCountDialog max={max} open={isAsking} onOpenChange={setAsking} /> : null}
    </div>
  )
}

/** What keeps the user from making videos; null when nothing does. */
function useObstacle() {
  const { t } = useTranslation()
  const pools = useMediaPool((context) => context.pools)
  const max = useBatch(({ context }) => context.maxOutputCount)
  const estimateFailed = useBatch(({ context }) => context.estimateFailed)
  // The order of the checks matters. While clips are still unprobed, it isn't known which can be
  // used, so a section could wrongly be reported as missing files.
  if (unprobedItems(pools).length > 0) return t('review.estimating')
  const missing = missingFiles(t, pools, selectEstimatable(pools))
  if (missing !== null) return missing
  // Comes after the missing files, so that the user reads what to add instead of waiting for an
  // estimate.
  if (max === null) return t('review.estimating')
  return estimateFailed ? t('review.estimateFailed') : null
}

/** How many videos can be made; null while something is in the way. */
function useMax() {
  // The batch may still hold a number from before: if it says 108 while a newly added clip is
  // being probed, this gives null, and the old maximum isn't offered.
  const max = useBatch(({ context }) => context.maxOutputCount)
  return useObstacle() === null ? max : null
}

/**
 * At a maximum of 0 there is neither an obstacle nor a number to tell, so the text is empty. The
 * paragraph itself stays, as a status region should exist before its text changes for screen
 * readers to announce it.
 */
function Prospect() {
  const { t } = useTranslation()
  const obstacle = useObstacle()
  const max = useMax()
  return (
    <p role="status" className="text-muted-foreground text-sm">
      {obstacle ?? (max ? t('review.maxAvailable', { max }) : null)}
    </p>
  )
}
