/*
 * Dresses the headless avatar parts in the kit's styles: a round, clipped frame, and a picture
 * that is cropped to fill it instead of being squeezed.
 */
import { Avatar as Headless } from '@base-ui/react/avatar'
import { styled } from '../styled'

export const Avatar = styled(
  Headless.Root,
  'avatar',
  'inline-flex size-8 shrink-0 select-none items-center justify-center overflow-hidden rounded-full bg-background align-middle font-medium text-xs',
)

export const AvatarImage = styled(Headless.Image, 'avatar-image', 'size-full object-cover')

/** Shown until the picture has loaded, and when it can't be. */
export const AvatarFallback = styled(
  Headless.Fallback,
  'avatar-fallback',
  'flex size-full items-center justify-center rounded-full bg-muted',
)
