/*
 * Centres a card with an icon, a title, a message, optional further content and a row of buttons.
 * It keeps no state; callers pass in finished texts and buttons.
 */
import type { ReactNode } from 'react'
import { Card } from '../../kit/controls/Card'

interface StatusCardProps {
  /**
   * Has to render an svg as its outermost element, since the card sizes its direct svg children.
   */
  icon: ReactNode
  title: string
  message: string
  /** More to say. */
  children?: ReactNode
  /** The buttons. */
  actions: ReactNode
}

/** Says in the place of the tools why there are none. */
export const StatusCard = ({ icon, title, message, children, actions }: StatusCardProps) => (
  <div className="flex h-full items-center justify-center">
    <Card role="alert" className="max-w-md items-center gap-4 p-8 text-center [&>svg]:size-8">
      {icon}
      <div className="grid gap-2">
        <h1 className="title-lines font-heading font-semibold text-lg">{title}</h1>
        <p className="wrap-anywhere text-balance text-muted-foreground text-sm">{message}</p>
        {children}
      </div>
      <div className="flex flex-wrap justify-center gap-2">{actions}</div>
    </Card>
  </div>
)
