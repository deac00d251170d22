import { createAtom, useAtom } from '@xstate/store-react'

const latest = createAtom({ text: '', count: 0 })

/** Has a screen reader say this, also while a dialog is open. */
export const announce = (text: string): void =>
  latest.set(({ count }) => ({ text, count: count + 1 }))

/** Where `announce` writes to. One for the whole page. */
export function Announcer() {
  const { text, count } = useAtom(latest)
  return (
    <div role="status" aria-live="polite" className="sr-only">
      {/* Said once more when it is the same. */}
      <p key={count}>{text}</p>
    </div>
  )
}
