import { styledBlock } from '../styled'

/** Stands in for content that loads. All of them shine as one surface. */
export const Skeleton = styledBlock(
  'skeleton',
  'animate-skeleton rounded-sm bg-[linear-gradient(120deg,transparent_40%,var(--skeleton-highlight),transparent_60%)] bg-[size:200%_100%] bg-fixed bg-input/20 forced-colors:outline',
)
