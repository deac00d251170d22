/*
 * A label element whose look useStyled puts together with the props of the caller.
 */
import type { useRender } from '@base-ui/react/use-render'
import { useStyled } from '../styled'

export const Label = (props: useRender.ComponentProps<'label'>) =>
  useStyled(
    'label',
    'label',
    'inline-flex items-center gap-2 font-medium text-base text-foreground leading-4.5 sm:text-sm sm:leading-4',
    props,
  )
