import { mergeProps } from '@base-ui/react/merge-props'
import { createLink, useRouterState } from '@tanstack/react-router'
import type { ComponentProps } from 'react'

/** What a link lacks without an `href`. */
const AS_LINK: ComponentProps<'a'> = {
  role: 'link',
  tabIndex: 0,
  className: 'select-none', // or a press that slips a little selects the texts around it
  onKeyDown: ({ key, currentTarget }) => key === 'Enter' && currentTarget.click(),
}

/** Has no `href`: the browser would show that over the page, and open it in windows of its own. */
function PlainLink({ href, children, ...props }: ComponentProps<'a'>) {
  const isLoading = useRouterState({
    select: (router) => router.isLoading && router.location.href === href,
  })
  return (
    <a data-href={href} data-loading={isLoading || undefined} {...mergeProps<'a'>(AS_LINK, props)}>
      {children}
    </a>
  )
}

/** Leads to another screen, and shows while that loads. */
export const Link = createLink(PlainLink)
