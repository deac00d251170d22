import { mergeProps } from '@base-ui/react/merge-props'
import { createLink, useRouterState } from '@tanstack/react-router'
import { type ComponentProps, useState } from 'react'

function PlainLink({ href, children, ...props }: ComponentProps<'a'>) {
  const [isPointedAt, setPointedAt] = useState(false)
  const isLoading = useRouterState({
    select: (router) => router.isLoading && router.location.href === href,
  })
  // Without its address while the pointer is on it: the browser would show that over the page.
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
  return (
    <a data-loading={isLoading || undefined} {...mergeProps<'a'>(own, props)}>
      {children}
    </a>
  )
}

/** Leads to another screen, and shows while that loads. */
export const Link = createLink(PlainLink)
