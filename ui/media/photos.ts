import { useEffect, useState } from 'react'
import { mediaUrl } from '../kit/localFiles'
import { needViewingCopy, useViewingCopy, viewingCopies } from './viewingCopies'

const load = (file: string) =>
  new Promise<HTMLImageElement>((resolve, reject) => {
    const photo = new Image()
    photo.onload = () => resolve(photo)
    photo.onerror = () => reject(new Error(`The browser can't show ${file}`))
    photo.src = mediaUrl(file)
  })

/** Loads a photo, or a copy of one that the browser can't show. */
export async function loadPhoto(path: string): Promise<HTMLImageElement> {
  const photo = await load(path).catch(() => null)
  if (photo) return photo
  const giveBack = needViewingCopy(path)
  try {
    return await load(await copyOf(path))
  } finally {
    giveBack()
  }
}

/** Waits for the copy of a file that somebody needs one of. */
const copyOf = (path: string) =>
  new Promise<string>((resolve, reject) => {
    const subscription = viewingCopies.subscribe(look)
    look()

    function look() {
      const { file, failure } = viewingCopies.get().get(path) ?? {}
      if (file) resolve(file)
      else if (failure) reject(new Error(`There is no copy of ${path}: ${failure}`))
      else return
      subscription.unsubscribe()
    }
  })

/** What an image element needs to show a photo. The `src` is missing while a copy is made. */
export function usePhoto(path: string) {
  const [needsCopy, setNeedsCopy] = useState(false)
  useEffect(() => (needsCopy ? needViewingCopy(path) : undefined), [path, needsCopy])
  const copy = useViewingCopy(path)
  const file = needsCopy ? copy?.file : path
  return { src: file && mediaUrl(file), onError: () => setNeedsCopy(true) }
}
