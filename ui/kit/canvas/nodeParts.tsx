import { Plus, TriangleAlert } from 'lucide-react'
import { type ComponentProps, type CSSProperties, type ReactNode, useId } from 'react'
import { cn } from '../cn'
import { Alert, AlertDescription } from '../content/Alert'
import { Card } from '../controls/Card'
import { CANVAS_CONTROL } from './markers'
import { STEP_COLOR } from './workflowEdge'

/** The small label above a node. */
export const NodeChip = ({
  label,
  className,
  id,
}: {
  label: ReactNode
  className?: string
  id?: string
}) => (
  <span
    id={id}
    className={cn(
      'inline-flex h-7 min-w-0 items-center rounded-lg border px-2 font-medium text-xs',
      className,
    )}
  >
    <span className="truncate">{label}</span>
  </span>
)

export interface StepTexts {
  title: string
  /** One line on what it is about. */
  description?: string
}

interface NodeFrameProps {
  /** Of the label and of the ring around the card. */
  color?: string
  /** Stands above the card; where a step has a title, it is there for screen readers only. */
  label: ReactNode
  step?: StepTexts
  /** Buttons at the other end of the title's row, or else of the label's. */
  actions?: ReactNode
  className?: string
  /** The handles, the card and what stands below it. */
  children: ReactNode
}

// Opaque: a blurred backdrop is a layer of its own for each label, and with many the view stutters.
const CHIP_COLORS =
  'border-(--node-color)/40 bg-[color-mix(in_srgb,var(--node-color)_14%,var(--background))] text-[color-mix(in_srgb,var(--node-color)_50%,var(--foreground))]'

/**
 * One step of a workflow, or a part of it: its title or its label in a colour, and under it a
 * `NodeCard`. It takes the focus when the workflow leads there.
 */
export function NodeFrame({
  color = STEP_COLOR,
  label,
  step,
  actions,
  className,
  children,
}: NodeFrameProps) {
  const labelId = useId()
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset's legend can't stand above its box
    <div
      role="group"
      aria-labelledby={labelId}
      tabIndex={-1}
      className={cn(
        'focus-ring relative rounded-2xl',
        step
          ? 'focus-visible:outline-offset-4 [--above-card:calc(var(--step-head)+12px)]'
          : '[--above-card:0px]',
        CANVAS_CONTROL,
        className,
      )}
      style={{ '--node-color': color } as CSSProperties}
    >
      {step ? (
        <>
          <span id={labelId} className="sr-only">
            {label}
          </span>
          <StepHead {...step} actions={actions} />
        </>
      ) : (
        <div className="absolute inset-x-0 -top-9 flex items-center justify-between gap-1">
          <NodeChip id={labelId} label={label} className={CHIP_COLORS} />
          {/* Opaque, as arrows may pass behind, and buttons are not in the dark. */}
          <div className="flex shrink-0 items-center gap-1.5 rounded-lg bg-background">
            {actions}
          </div>
        </div>
      )}
      {children}
    </div>
  )
}

interface StepHeadProps extends StepTexts {
  actions?: ReactNode
  /** More lines on it. */
  children?: ReactNode
}

/** What stands above the card of a step, or above all of its parts. */
export const StepHead = ({ title, description, actions, children }: StepHeadProps) => (
  <div className="mb-3 min-h-(--step-head) text-muted-foreground text-xs">
    <div className="flex h-7 items-center justify-between gap-2">
      <h2 className="truncate font-heading font-semibold text-base text-foreground">{title}</h2>
      <div className="flex shrink-0 items-center gap-1.5">{actions}</div>
    </div>
    {description && <p>{description}</p>}
    {children}
  </div>
)

/** The card of a step, in a ring of the step's colour. */
export const NodeCard = ({ className, ...props }: ComponentProps<typeof Card>) => (
  <Card
    className={cn(
      'border-transparent ring-2 ring-[color-mix(in_srgb,var(--node-color)_30%,var(--background))]',
      className as string,
    )}
    {...props}
  />
)

interface CanvasEmptyHintProps {
  title: string
  hint: string
  /** The workflow begins with it. */
  isStart?: boolean
  /** The user wanted to go on without it. */
  missing?: boolean
  onPress(): void
  children?: ReactNode
}

/** Fills an empty node: what belongs here. A press anywhere on it adds that. */
export const CanvasEmptyHint = (props: CanvasEmptyHintProps) => (
  <div className="group relative flex size-full flex-col items-center justify-center gap-1.5 px-6 py-4 text-center">
    <span
      aria-hidden
      className={cn(
        'mb-1 grid size-11 place-items-center rounded-full transition-transform group-hover:scale-110',
        props.isStart
          ? 'bg-primary text-primary-foreground'
          : 'bg-(--node-color)/14 text-[color-mix(in_srgb,var(--node-color)_50%,var(--foreground))]',
      )}
    >
      <Plus className="size-5" />
    </span>
    <button
      type="button"
      onClick={props.onPress}
      className="font-medium text-sm outline-none after:absolute after:inset-0 after:rounded-2xl focus-visible:after:outline-2 focus-visible:after:outline-ring"
    >
      {props.title}
    </button>
    <p
      className={cn(
        'flex items-center gap-1.5 text-balance text-xs',
        props.missing ? 'text-warning-foreground' : 'text-muted-foreground',
      )}
    >
      {props.missing && <TriangleAlert aria-hidden className="size-4 shrink-0" />}
      {props.hint}
    </p>
    {props.children}
  </div>
)

export const CanvasWarning = ({ children }: { children: ReactNode }) => (
  <Alert variant="warning" role="note">
    <TriangleAlert aria-hidden />
    <AlertDescription className="text-foreground">{children}</AlertDescription>
  </Alert>
)
