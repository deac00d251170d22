/*
 * Shows the progress of the first checks as a percentage and a checklist. Three yes or no answers
 * are derived from the app machine, and both displays are drawn from them, so they can't disagree.
 * The screen sends no events: it only follows what the machine does.
 */
import { Check } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { Logo } from '../../kit/brand/Logo'
import { Progress } from '../../kit/controls/Progress'
import { Spinner } from '../../kit/controls/Spinner'
import { AppMachineContext } from '../appMachine'
import { StartScreen } from './StartScreen'

export function LoadingScreen() {
  const { t } = useTranslation()
  // Any status other than idle ticks this row, whatever the outcome.
  const isProbed = AppMachineContext.useSelector(({ context }) => context.ffmpegStatus !== 'idle')
  const isStored = AppMachineContext.useSelector(({ context }) => context.storageBaseDir !== null)
  // Unlike the other two, this answer comes from a nested state of the machine and not from its
  // context.
  const isMigrated = AppMachineContext.useSelector((state) =>
    state.matches({ initializing: { migration: 'done' } }),
  )
  const done = [isProbed, isStored, isMigrated].filter(Boolean).length
  // The steps count alike and may end in any order, so the bar knows just 0, 33, 67 and 100.
  const percent = Math.round((done / 3) * 100)
  return (
    <StartScreen>
      <Logo className="mb-8 h-13" />
      <div className="flex max-w-96 animate-late items-center gap-3 text-sm tabular-nums">
        <Progress value={percent} aria-labelledby="loading-percent" />
        <span id="loading-percent">{percent}%</span>
      </div>
      <ul className="mt-6 grid animate-late gap-3">
        <ChecklistRow
          done={isProbed}
          pendingLabel={t('loading.checkingFfmpeg')}
          doneLabel={t('loading.ffmpegReady')}
        />
        <ChecklistRow
          done={isStored}
          pendingLabel={t('loading.initStorage')}
          doneLabel={t('loading.storageReady')}
        />
        <ChecklistRow
          done={isMigrated}
          pendingLabel={t('loading.preparingProject')}
          doneLabel={t('loading.projectReady')}
        />
      </ul>
    </StartScreen>
  )
}

interface ChecklistRowProps {
  done: boolean
  pendingLabel: string
  doneLabel: string
}

const ChecklistRow = ({ done, pendingLabel, doneLabel }: ChecklistRowProps) => (
  <li
    className={`flex items-center gap-2.5 ${done ? 'text-success-foreground' : 'text-muted-foreground'}`}
  >
    {done ? <Check aria-hidden className="size-4 animate-pop" /> : <Spinner className="size-4" />}
    {done ? doneLabel : pendingLabel}
  </li>
)
