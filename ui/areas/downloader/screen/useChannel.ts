import { keepPreviousData, useInfiniteQuery } from '@tanstack/react-query'
import { useAtom } from '@xstate/store-react'
import type { TikTokVideo } from '../../../../common/downloader'
import { reportError } from '../../../client/logging'
import { RefusedError } from '../../../online/serviceRequest'
import { useWork } from '../../../project/work'
import { downloadWork } from '../work/downloadWork'
import { fetchTikTokUser, fetchTikTokVideos, VIDEOS_PER_PAGE } from './channelClient'
import { parseChannelInput } from './channelNames'

const FIRST_CURSOR = '0'

/** The channel that the user has looked up, with as many of its videos as they have turned to. */
export function useChannel() {
  const { browsing, actions } = useWork(downloadWork)
  const { lookup, selected, page: turnedTo } = useAtom(browsing)
  const query = useInfiniteQuery({
    queryKey: ['tiktok-channel', lookup],
    queryFn: ({ pageParam, signal }) => fetchPage(lookup?.name ?? null, pageParam, signal),
    initialPageParam: FIRST_CURSOR,
    getNextPageParam: ({ cursor, hasMore }) => (hasMore ? cursor : null),
    enabled: lookup !== null,
    placeholderData: keepPreviousData,
    // It stays as it was looked up, also while the user is in another tool.
    staleTime: Number.POSITIVE_INFINITY,
    gcTime: Number.POSITIVE_INFINITY,
    retry: false,
  })
  const loaded = query.data?.pages ?? []
  const pages = loaded.flatMap(({ videos }) => inPages(videos))
  const page = Math.min(turnedTo, Math.max(1, pages.length))
  const videos = pages.flat()
  const select = (ids: readonly string[]) => actions.browse({ selected: ids })

  return {
    user: loaded[0]?.user,
    videos,
    /** In the order of the channel. */
    selected: videos.filter(({ id }) => selected.includes(id)),
    toggle({ id }: TikTokVideo) {
      const ids = browsing.get().selected // also of a press that is not drawn yet
      select(ids.includes(id) ? ids.filter((other) => other !== id) : [...ids, id])
    },
    selectAll: () => select(videos.map(({ id }) => id)),
    clearSelection: () => select([]),
    problem: query.error && problemOf(query.error),
    isLookingUp: query.isFetching && !query.isFetchingNextPage,
    lookUp(typed: string) {
      const wanted = { name: parseChannelInput(typed), id: crypto.randomUUID() }
      actions.browse({ lookup: wanted, page: 1, selected: [] })
    },
    paging: {
      page,
      totalPages: Math.max(1, pages.length),
      shown: pages[page - 1] ?? [],
      hasMore: query.hasNextPage,
      isLoading: query.isFetching,
      async turnTo(next: number) {
        if (next > pages.length) await query.fetchNextPage()
        if (browsing.get().lookup === lookup) actions.browse({ page: next })
      },
    },
  }
}

export type Channel = ReturnType<typeof useChannel>

async function fetchPage(name: string | null, cursor: string, signal: AbortSignal) {
  if (name === null)
    throw new RefusedError('This is no name of a channel.', { status: NOT_FOUND, body: '' })
  const isFirst = cursor === FIRST_CURSOR
  try {
    const [user, page] = await Promise.all([
      isFirst ? fetchTikTokUser(name, signal) : undefined,
      fetchTikTokVideos(name, cursor, signal),
    ])
    return { user, ...page }
  } catch (error) {
    const failed = isFirst ? 'resolve_failed' : 'load_more_failed'
    if (!signal.aborted) reportError(`tiktok_downloader_${failed}`, error)
    throw error
  }
}

const NOT_FOUND = 404
const problemOf = (error: Error): 'userNotFound' | 'fetchFailed' =>
  error instanceof RefusedError && error.status === NOT_FOUND ? 'userNotFound' : 'fetchFailed'

/** The service may give more or fewer at a time than it is asked for. */
const inPages = (videos: TikTokVideo[]) =>
  Array.from({ length: Math.ceil(videos.length / VIDEOS_PER_PAGE) }, (_, page) =>
    videos.slice(page * VIDEOS_PER_PAGE, (page + 1) * VIDEOS_PER_PAGE),
  )
