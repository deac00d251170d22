import { type ReactNode, type Ref, useEffect, useEffectEvent, useRef, useState } from 'react'
import { useIsNear } from '../useIsNear'

/** A thousand rows would take seconds to draw, so more come as the user scrolls. */
const ROWS_AT_A_TIME = 50

interface GrowingRowsProps<Row> {
  rows: Row[]
  /** What marks the end of those that are drawn. */
  end: 'tr' | 'li'
  children(row: Row, index: number): ReactNode
}

export function GrowingRows<Row>({ rows, end, children }: GrowingRowsProps<Row>) {
  const [drawn, setDrawn] = useState(ROWS_AT_A_TIME)
  return (
    <>
      {rows.slice(0, drawn).map(children)}
      {rows.length > drawn && (
        <EndOfRows key={drawn} as={end} onNear={() => setDrawn(drawn + ROWS_AT_A_TIME)} />
      )}
    </>
  )
}

function EndOfRows({ as: Row, onNear }: { as: 'tr' | 'li'; onNear(): void }) {
  const row = useRef<HTMLElement>(null)
  const isNear = useIsNear(row)
  const tell = useEffectEvent(onNear)
  useEffect(() => {
    if (isNear) tell()
  }, [isNear])
  return <Row ref={row as Ref<never>} aria-hidden />
}
