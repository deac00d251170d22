/*
 * The parts of a card, which adapt to each other by CSS alone: their selectors look for the slot
 * names of other parts, so a slot that is renamed here must be renamed in those selectors too.
 */
import { styledBlock } from '../styled'

export const Card = styledBlock(
  'card',
  'relative flex flex-col rounded-2xl border bg-card text-card-foreground shadow-xs highlight',
)

/**
 * The second column exists only while a card-action is inside.
 */
export const CardHeader = styledBlock(
  'card-header',
  'grid auto-rows-min grid-rows-[auto_auto] items-start gap-1.5 p-6 has-data-[slot=card-action]:grid-cols-[1fr_auto] in-[[data-slot=card]:has(>[data-slot=card-panel])]:pb-4',
)

export const CardTitle = styledBlock('card-title', 'title-lines font-heading font-semibold text-lg')

export const CardDescription = styledBlock('card-description', 'text-muted-foreground text-sm')

export const CardAction = styledBlock(
  'card-action',
  'col-start-2 row-span-2 row-start-1 self-start justify-self-end',
)

/**
 * Has no top padding below a header without border-b, whose own padding already parts the two.
 */
export const CardPanel = styledBlock(
  'card-panel',
  'flex-1 p-6 in-[[data-slot=card]:has(>[data-slot=card-header]:not(.border-b))]:pt-0',
)
