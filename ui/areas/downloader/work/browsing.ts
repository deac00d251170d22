import { InfiniteQueryObserver, type QueryClient } from '@tanstack/react-query'
import type { Atom } from '@xstate/store-react'
import type { TikTokVideo, TikTokVideoPage } from '../../../../common/downloader'
import { channelQuery, type Lookup } from './channelClient'

/** What the user looks through, for when they come back from another tool. */
export interface Browsing {
  /** In the field for a channel. */
  typed: string
  lookup: Lookup | null
  /** Counted from 1. */
  page: number
  /** The ids of videos. */
  selected: readonly string[]
  /** Set while the whole channel is being selected, and after that has failed. */
  selectingAll: { hasFailed: boolean } | null
}

export const NOTHING_FOUND: Browsing = {
  typed: '',
  lookup: null,
  page: 1,
  selected: [],
  selectingAll: null,
}

/**
 * Selects the channel's videos, of which `choose` takes those that the user may want. The pages that are still
 * missing are fetched one after the other, also while the user is in another tool.
 */
export async function selectChannel(
  client: QueryClient,
  browsing: Atom<Browsing>,
  choose: (videos: TikTokVideo[]) => Promise<TikTokVideo[]>,
): Promise<void> {
  const selecting = { hasFailed: false }
  const isWanted = () => browsing.get().selectingAll === selecting
  const change = (to: Partial<Browsing>) => browsing.set((now) => ({ ...now, ...to }))
  async function select(pages: TikTokVideoPage[] = []) {
    const chosen = await choose(pages.flatMap(({ videos }) => videos))
    const ids = new Set([...browsing.get().selected, ...chosen.map(({ id }) => id)])
    if (isWanted()) change({ selected: [...ids] })
  }

  change({ selectingAll: selecting })
  const channel = new InfiniteQueryObserver(client, channelQuery(browsing.get().lookup))
  const leave = channel.subscribe(() => {}) // a request that nobody waits for is cancelled
  let known = channel.getCurrentResult()
  await select(known.data?.pages)
  while (known.hasNextPage && isWanted()) {
    const next = await channel.fetchNextPage({ cancelRefetch: false })
    if (!next.isError) await select(next.data?.pages.slice(known.data?.pages.length))
    else if (isWanted()) change({ selectingAll: { hasFailed: true } })
    known = next
  }
  if (isWanted()) change({ selectingAll: null })
  leave()
}
