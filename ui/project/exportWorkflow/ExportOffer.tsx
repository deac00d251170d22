import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Button } from '../../kit/controls/Button'
import { Confirmation } from '../../kit/overlays/Confirmation'
import { type ExportPlan, isAllDone } from './exportPlan'

/** What there is to say about an export. */
export interface ExportTexts {
  /** What the button says. */
  action: string
  /** No video can be exported now. */
  disabled: boolean
  /** What those that are due will be; or in red, what is in the way of all. */
  prospect: string | { obstacle: string }
  /** Asked where the user has not worked on some: whether these are meant too. `all` also offers them by themselves. */
  question: { title: string; description: string; all: string; ready: string }
}

interface ExportOfferProps extends ExportTexts {
  plan: ExportPlan
  /** Something else stands out instead, such as a signpost to it. */
  isAside?: boolean
  isExporting: boolean
  /** Something else may keep the videos as well. */
  isBusy: boolean
  onExport(paths: string[]): void
}

/** Exports the videos that are new or have changed, and the others on request. */
export function ExportOffer(props: ExportOfferProps) {
  const { action, disabled, prospect, question, plan, isExporting, isBusy, onExport } = props
  const { t } = useTranslation()
  const { due, untouched, done, offered } = plan
  const [isAsking, setAsking] = useState(false)

  function begin(videos: { path: string }[]) {
    setAsking(false)
    onExport(videos.map(({ path }) => path))
  }

  const hasAll = isAllDone(plan)
  const isUnclear = due.length > 0 && untouched.length > 0
  return (
    <div className="grid gap-3">
      {/* Meanwhile the results tell it. */}
      <div className={isExporting ? 'invisible' : undefined}>
        <Prospect prospect={prospect} plan={plan} />
      </div>
      <div className="flex gap-2">
        {(isExporting || !hasAll) && (
          <Button
            className="grow"
            variant={props.isAside ? 'outline' : 'default'}
            disabled={disabled || offered.length === 0}
            onClick={() => (isUnclear ? setAsking(true) : begin(offered))}
          >
            {!isExporting && offered.length > due.length ? question.all : action}
          </Button>
        )}
        {!isExporting && done.length > 0 && (
          <Button
            variant="outline"
            className={hasAll ? 'grow' : ''}
            disabled={disabled}
            onClick={() => begin(done)}
          >
            {t('exportWorkflow.again', { count: done.length })}
          </Button>
        )}
      </div>
      <Confirmation
        open={isAsking}
        onOpenChange={setAsking}
        title={question.title}
        description={question.description}
        cancel={t('editWorkflow.cancel')}
      >
        <Button variant="outline" disabled={isBusy} onClick={() => begin([...due, ...untouched])}>
          {question.all}
        </Button>
        <Button disabled={isBusy} onClick={() => begin(due)}>
          {question.ready}
        </Button>
      </Confirmation>
    </div>
  )
}

/** How many videos an export would make, and how many need none. */
function Prospect({ prospect, plan }: Pick<ExportOfferProps, 'prospect' | 'plan'>) {
  const { t } = useTranslation()
  if (typeof prospect === 'object') {
    return <p className="wrap-anywhere text-destructive-foreground text-sm">{prospect.obstacle}</p>
  }
  const count = plan.done.length
  return (
    <p className="text-muted-foreground text-sm">
      {isAllDone(plan)
        ? t('exportWorkflow.allDone', { count })
        : `${prospect} ${count > 0 ? t('exportWorkflow.othersDone', { count }) : ''}`}
    </p>
  )
}
