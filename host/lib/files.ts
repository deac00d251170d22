import { access } from 'node:fs/promises'

export const succeeds = (work: Promise<unknown>) =>
  work.then(
    () => true,
    () => false,
  )

export const exists = (path: string) => succeeds(access(path))
