import type { DragEvent } from 'react'

const TYPE = 'application/x-quorvane-asset'

/** A file of the library is dragged to the timeline. */
export function startAssetDrag({ dataTransfer }: DragEvent, assetId: string): void {
  dataTransfer.setData(TYPE, assetId)
  dataTransfer.effectAllowed = 'copy'
}

export const carriesAsset = ({ dataTransfer }: DragEvent): boolean =>
  dataTransfer.types.includes(TYPE)

/** Known only once it is dropped; empty for anything else. */
export const droppedAssetId = ({ dataTransfer }: DragEvent): string => dataTransfer.getData(TYPE)
