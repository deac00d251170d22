import { useQuery } from '@tanstack/react-query'
import { useAtom } from '@xstate/store-react'
import { useEffect } from 'react'
import { invokeFsStat } from '../client/ipcClient'
import { freshQueryOptions } from '../client/queryClient'
import { mediaUrl } from '../kit/localFiles'
import { cachedFrame, framesMade } from './frameCache'
import { askPictureThread, tellPictureThread } from './pictureThread'
import { useViewingCopy } from './viewingCopies'

/** What the thread is told of a picture, in seconds. */
export interface WantedFrame {
  key: string
  time: number
  /** How far from there a picture may be that is had faster. */
  reach: number
}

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

/**
 * Has pictures made as long as they are wanted, and finds them by their count. Until one is there,
 * that of a longer step takes its place.
 */
export function useVideoFrames(path: string, { step, first, end, seen }: WantedFrames) {
  useAtom(framesMade)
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
    const indexes = Array.from({ length: end - first }, (_, offset) => first + offset)
    const inOrder = [
      ...indexes.filter((index) => index >= seen),
      ...indexes.filter((index) => index < seen),
    ]
    const wanted = inOrder
      .map((index) => ({
        key: `${step} ${index} ${file.id}`,
        time: (index + 0.5) * step,
        reach: step / 2,
      }))
      .filter(({ key }) => cachedFrame(key) === undefined)
    if (wanted.length === 0) return
    askPictureThread('frames', file, wanted satisfies WantedFrame[]).catch(() => {
      // One that can't be decoded has no pictures; the player says so.
    })
    return () => void tellPictureThread('stop')
  }, [file, step, first, end, seen])
  useEffect(() => () => void tellPictureThread('leave', file?.url), [file])

  return (index: number): string | undefined => {
    for (let longer = step, at = index; file && longer <= LONGEST_STEP; longer *= 2, at >>= 1) {
      const picture = cachedFrame(`${longer} ${at} ${file.id}`)
      if (picture) return picture
    }
  }
}
