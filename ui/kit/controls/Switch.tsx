/*
 * Draws an on-off switch from a track and a thumb, where one custom property, --thumb, sizes both.
 */
import { Switch as Headless } from '@base-ui/react/switch'
import { styled } from '../styled'

/**
 * With a 20px thumb the track is 38px wide, 36 within its padding, so the checked thumb's shift of
 * 20 - 4 = 16 brings it flush with the far end.
 */
const Track = styled(
  Headless.Root,
  'switch',
  'focus-ring disabled-look group/switch inline-flex h-[calc(var(--thumb)+2px)] w-[calc(var(--thumb)*2-2px)] shrink-0 items-center rounded-full p-px transition-colors duration-200 [--thumb:20px] data-checked:bg-primary data-unchecked:bg-input sm:[--thumb:16px]',
)

// Held down, also by its label, the thumb stretches towards where it is about to go.
const Thumb = styled(
  Headless.Thumb,
  'switch-thumb',
  'pointer-events-none block h-full w-(--thumb) rounded-full bg-background shadow-sm [transition:translate_150ms,border-radius_150ms,width_100ms_100ms] data-checked:translate-x-[calc(var(--thumb)-4px)] group-active/switch:not-data-disabled:w-[110%] in-[label:active]:not-data-disabled:w-[110%]',
)

export const Switch = (props: React.ComponentProps<typeof Track>) => (
  <Track {...props}>
    <Thumb />
  </Track>
)
