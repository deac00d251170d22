/*
 * Builds what stands in for missing content, from styled blocks that can also be combined by hand.
 * `EmptyState` is the ready-made combination: it takes plain props, puts icon, title and
 * description in the header and the action with its secondary content below, and leaves out the
 * optional parts that aren't given.
 */
import type { ReactNode } from 'react'
import { cn } from '../cn'
import { Button } from '../controls/Button'
import { Spinner } from '../controls/Spinner'
import { styledBlock } from '../styled'

/**
 * It grows to fill a flex parent and centres its content in both directions.
 */
export const Empty = styledBlock(
  'empty',
  'flex min-w-0 flex-1 flex-col items-center justify-center gap-6 text-balance px-6 py-12 text-center md:py-20',
)

export const EmptyHeader = styledBlock(
  'empty-header',
  'flex max-w-sm flex-col items-center text-center',
)

/**
 * Shared by the front tile and the two behind it, so that they have the same size and form a fan
 * when turned. An svg gets the default size only if it has no `size-` class of its own.
 */
const TILE =
  'flex h-12 w-9 items-center justify-center rounded-md shadow-sm [&_svg:not([class*=size-])]:size-4.5'

interface EmptyMediaProps {
  /** With `icon`, the children lie on a small fan. */
  variant?: 'default' | 'icon'
  className?: string
  children?: ReactNode
}

/**
 * The two tiles behind are decoration, hidden from screen readers. They are turned by 36 and 18
 * degrees around their bottom edge, and the front tile covers them because it is positioned too
 * and comes later. The default variant draws no tiles and just centres the children.
 */
export const EmptyMedia = ({ variant = 'default', className, children }: EmptyMediaProps) => (
  <div data-slot="empty-media" data-variant={variant} className={cn('relative mb-6', className)}>
    {variant === 'icon' && (
      <>
        <span
          aria-hidden
          className={`${TILE} absolute inset-0 origin-bottom rotate-36 scale-92 bg-frame-split`}
        />
        <span
          aria-hidden
          className={`${TILE} absolute inset-0 origin-bottom rotate-18 scale-96 bg-frame-titled`}
        />
      </>
    )}
    <div
      className={
        variant === 'icon'
          ? `${TILE} relative bg-frame-plain text-white`
          : 'flex items-center justify-center'
      }
    >
      {children}
    </div>
  </div>
)

export const EmptyTitle = styledBlock('empty-title', 'font-heading font-semibold text-xl')

/**
 * The top margin applies only directly after a title, so a description that stands alone gets no
 * extra space.
 */
export const EmptyDescription = styledBlock(
  'empty-description',
  'text-muted-foreground text-sm [&>a]:underline [&>a]:underline-offset-4 [&>a]:hover:text-primary [[data-slot=empty-title]+&]:mt-1',
)

export const EmptyContent = styledBlock(
  'empty-content',
  'flex w-full min-w-0 max-w-sm flex-col items-center gap-4 text-balance text-sm',
)

interface EmptyStateProps {
  /**
   * Shown on the front tile of the fan; without it there is no fan either.
   */
  icon?: ReactNode
  title: string
  description?: string
  /**
   * Decides whether there is a button at all: `onAction` without a label shows nothing to press.
   */
  actionLabel?: string
  onAction?(): void
  /**
   * Disables the button, so that the action can't be pressed again meanwhile, and puts a spinner
   * before the label. The secondary content stays as it is.
   */
  busy?: boolean
  /** Stands below the action, such as a second way on. */
  secondary?: ReactNode
  className?: string
}

/** An empty screen or list: what it is for, and the way to fill it. */
export const EmptyState = (props: EmptyStateProps) => (
  <Empty className={props.className}>
    <EmptyHeader>
      {props.icon && <EmptyMedia variant="icon">{props.icon}</EmptyMedia>}
      <EmptyTitle>{props.title}</EmptyTitle>
      {props.description && <EmptyDescription>{props.description}</EmptyDescription>}
    </EmptyHeader>
    {(props.actionLabel || props.secondary) && (
      <EmptyContent>
        {props.actionLabel && (
          <Button disabled={props.busy} onClick={props.onAction}>
            {props.busy && <Spinner />}
            {props.actionLabel}
          </Button>
        )}
        {props.secondary}
      </EmptyContent>
    )}
  </Empty>
)
