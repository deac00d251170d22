import { useRender } from '@base-ui/react/use-render'
import type { ComponentProps, ElementType, JSX, RefCallback } from 'react'
import { cn } from './cn'

/** An element's own properties, with plain text for its classes. */
export type PartProps<Element extends ElementType> = Omit<ComponentProps<Element>, 'className'> & {
  className?: string
}

/** An element or headless part with a fixed look, marked with the name that its neighbours know. */
export function styled<Element extends ElementType>(
  element: Element,
  slot: string,
  classes: string,
) {
  const Part: ElementType = element
  return ({ className, ...props }: PartProps<Element>): JSX.Element => (
    <Part data-slot={slot} {...props} className={cn(classes, className)} />
  )
}

/** The same for a plain element that a caller may draw as another one, with `render`. */
export function useStyled<Tag extends keyof JSX.IntrinsicElements>(
  tag: Tag,
  slot: string | undefined,
  classes: string,
  { render, className, ...props }: useRender.ComponentProps<Tag>,
  ref?: RefCallback<HTMLElement>,
): JSX.Element {
  return useRender({
    defaultTagName: tag,
    render,
    ref,
    props: { 'data-slot': slot, ...props, className: cn(classes, className) },
  })
}

export const styledBlock =
  (slot: string, classes: string) => (props: useRender.ComponentProps<'div'>) =>
    useStyled('div', slot, classes, props)
