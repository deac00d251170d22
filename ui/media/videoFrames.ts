import { useQuery } from '@tanstack/react-query'
import { useAtom } from '@xstate/store-react'
import { useEffect } from 'react'
import { invokeFsStat } from '../client/ipcClient'
import { freshQueryOptions } from '../client/queryClient'
import { isSameList } from '../kit/isSameList'
import { mediaUrl } from '../kit/localFiles'
import { cachedFrame, framesMade } from './frameCache'
import { showFilm } from './shownFilms'
import { useViewingCopy } from './viewingCopies'

/** A video has a picture for each `step` seconds, counted from its start. These are wanted. */
export interface WantedFrames {
  step: number
  first: number
  /** The first one that isn't. */
  end: number
  /** With this one the user's view begins. */
  seen: number
}

const LONGEST_STEP = 2 ** 16

const indexesOf = ({ first, end }: WantedFrames) =>
  Array.from({ length: Math.max(0, end - first) }, (_, offset) => first + offset)

/**
 * Has pictures made as long as they are wanted, and answers them in their order. Until one is there,
 * that of a longer step takes its place.
 */
export function useVideoFrames(path: string, frames: WantedFrames): (string | undefined)[] {
  const { step, first, end, seen } = frames
  const decodable = useViewingCopy(path)?.file ?? path
  const { data: file } = useQuery({
    queryKey: ['video-frames', decodable],
    async queryFn() {
      const { mtime, size } = await invokeFsStat(decodable)
      const url = new URL(mediaUrl(decodable), location.href).href
      return { id: `${mtime} ${decodable}`, url, size }
    },
    ...freshQueryOptions,
    retry: false,
  })

  useEffect(() => {
    if (!file) return
    const indexes = indexesOf({ step, first, end, seen })
    const inOrder = [
      ...indexes.filter((index) => index >= seen),
      ...indexes.filter((index) => index < seen),
    ]
    const wanted = inOrder.map((index) => ({
      key: `${step} ${index} ${file.id}`,
      time: (index + 0.5) * step,
      reach: step / 2,
    }))
    return showFilm({ file, wanted })
  }, [file, step, first, end, seen])

  function pictureAt(index: number): string | undefined {
    for (let longer = step, at = index; file && longer <= LONGEST_STEP; longer *= 2, at >>= 1) {
      const picture = cachedFrame(`${longer} ${at} ${file.id}`)
      if (picture) return picture
    }
  }
  return useAtom(framesMade, () => indexesOf(frames).map(pictureAt), isSameList)
}
