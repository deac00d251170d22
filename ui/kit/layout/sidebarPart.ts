import type { useRender } from '@base-ui/react/use-render'
import type { JSX } from 'react'
import { useStyled } from '../styled'

/** A part of the sidebar with a fixed look. Both of its marks bear its name. */
export const sidebarPart =
  <Tag extends keyof JSX.IntrinsicElements>(tag: Tag, name: string, classes: string) =>
  (props: useRender.ComponentProps<Tag>) =>
    useStyled(tag, `sidebar-${name}`, classes, { 'data-sidebar': name, ...props })
