import { useInfiniteQuery, useQueryClient } from '@tanstack/react-query'
import { useAtom } from '@xstate/store-react'
import type { TikTokVideo } from '../../../../common/downloader'
import { RefusedError } from '../../../online/serviceRequest'
import { useWork } from '../../../project/work'
import { channelQuery, NOT_FOUND, VIDEOS_PER_PAGE } from '../work/channelClient'
import { downloadWork } from '../work/downloadWork'
import { parseChannelInput } from './channelNames'

/** The channel that the user has looked up, with as many of its videos as they have asked for. */
export function useChannel() {
  const { browsing, actions } = useWork(downloadWork)
  const client = useQueryClient()
  const { lookup, selected, page: turnedTo, selectingAll } = useAtom(browsing)
  const query = useInfiniteQuery(channelQuery(lookup))
  const loaded = query.data?.pages ?? []
  const pages = inPages(loaded.map(({ videos }) => videos))
  const page = Math.min(turnedTo, Math.max(1, pages.length))
  const videos = pages.flat()
  const chosen = new Set(selected)
  const isSelectingAll = selectingAll?.hasFailed === false

  return {
    user: loaded[0]?.user,
    videos,
    /** In the order of the channel. */
    selected: videos.filter(({ id }) => chosen.has(id)),
    toggle({ id }: TikTokVideo) {
      const ids = browsing.get().selected // also of a press that is not drawn yet
      const others = ids.filter((other) => other !== id)
      actions.browse({ selected: others.length < ids.length ? others : [...ids, id] })
    },
    selectAll: (folder: string) => actions.selectAll(client, folder),
    isSelectingAll,
    /** The rest of the channel did not come. */
    isSelectionCut: selectingAll?.hasFailed === true,
    stopSelecting: () => actions.browse({ selectingAll: null }),
    clearSelection: () => actions.browse({ selected: [], selectingAll: null }),
    problem: query.error && problemOf(query.error),
    isLookingUp: query.isFetching && !query.isFetchingNextPage,
    lookUp(typed: string) {
      const wanted = { name: parseChannelInput(typed), id: crypto.randomUUID() }
      actions.browse({ lookup: wanted, page: 1, selected: [], selectingAll: null })
    },
    paging: {
      page,
      totalPages: Math.max(1, pages.length),
      shown: pages[page - 1] ?? [],
      hasMore: query.hasNextPage,
      isLoading: query.isFetching && !isSelectingAll,
      async turnTo(next: number) {
        // The one that is on its way for the selection is also this one.
        if (next > pages.length) await query.fetchNextPage({ cancelRefetch: false })
        if (browsing.get().lookup === lookup) actions.browse({ page: next })
      },
    },
  }
}

export type Channel = ReturnType<typeof useChannel>

const problemOf = (error: Error): 'userNotFound' | 'fetchFailed' =>
  error instanceof RefusedError && error.status === NOT_FOUND ? 'userNotFound' : 'fetchFailed'

/**
 * The service may give more or fewer at a time than it is asked for, and some once more when the channel has got
 * new ones meanwhile.
 */
function inPages(answers: TikTokVideo[][]): TikTokVideo[][] {
  const known = new Set<string>()
  return answers.flatMap((videos) => {
    const added = videos.filter(({ id }) => !known.has(id) && known.add(id))
    return Array.from({ length: Math.ceil(added.length / VIDEOS_PER_PAGE) }, (_, page) =>
      added.slice(page * VIDEOS_PER_PAGE, (page + 1) * VIDEOS_PER_PAGE),
    )
  })
}
