/*
 * Draws one video as a list item: a thumbnail that opens the preview, then the name, an optional
 * note, the size and a checkbox. With `box` set, all but the thumbnail is a label around the
 * checkbox, so a press there toggles it; with null it is a plain div without one. The row holds no
 * state: the caller owns both the choice and the preview.
 */
import type { ComponentProps } from 'react'
import type { ProjectFile } from '../../../common/projects'
import { FileName } from '../../kit/content/FileName'
import { Badge } from '../../kit/controls/Badge'
import { Checkbox } from '../../kit/controls/Checkbox'
import { Label } from '../../kit/controls/Label'
import { formatMegabytes } from '../../kit/format'
import { ThumbnailPlayButton } from '../../media/ThumbnailPlayButton'

interface GeneratedVideoRowProps {
  file: ProjectFile
  /** What there is to know of it. */
  note?: string
  /** Null when it can't be chosen. */
  box: ComponentProps<typeof Checkbox> | null
  /**
   * Called by the thumbnail, which stands outside the label so that playing doesn't toggle the
   * checkbox.
   */
  onPreview(): void
}

/** A finished video; a press on the row chooses it. */
export const GeneratedVideoRow = ({ file, note, box, onPreview }: GeneratedVideoRowProps) => (
  <li className="flex items-center gap-3 rounded-lg border ps-1.5 has-data-checked:border-primary/50 has-data-checked:bg-primary/4">
    <ThumbnailPlayButton path={file.path} tabIndex={box?.tabIndex} onPlay={onPreview} />
    <Label
      className="min-h-13 min-w-0 grow select-none gap-3 pe-3 font-normal"
      render={box ? undefined : <div />}
    >
      <span className="grid min-w-0 grow gap-1">
        <FileName>{file.name}</FileName>
        {note && <span className="truncate text-muted-foreground text-xs">{note}</span>}
      </span>
      <Badge variant="secondary" className="text-muted-foreground">
        {formatMegabytes(file.size)}
      </Badge>
      {box && <Checkbox {...box} />}
    </Label>
  </li>
)
