import { mergeProps } from '@base-ui/react/merge-props'
import { createLink } from '@tanstack/react-router'
import { type ComponentProps, useState } from 'react'

/** Has no address while the pointer is on it: the browser would show that over the page. */
function PlainLink({ href, children, ...props }: ComponentProps<'a'>) {
  const [isPointedAt, setPointedAt] = useState(false)
  const whilePointedAt: ComponentProps<'a'> = {
    role: 'link',
    tabIndex: 0,
    onKeyDown: ({ key, currentTarget }) => key === 'Enter' && currentTarget.click(),
  }
  const own: ComponentProps<'a'> = {
    onPointerEnter: () => setPointedAt(true),
    onPointerLeave: () => setPointedAt(false),
    ...(isPointedAt ? whilePointedAt : { href }),
  }
  return <a {...mergeProps<'a'>(own, props)}>{children}</a>
}

/** Leads to another screen. */
export const Link = createLink(PlainLink)
