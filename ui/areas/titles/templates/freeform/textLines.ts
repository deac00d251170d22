import type { FreeformLayer } from '../../../../../common/titles/freeformConfig'

/** All that decides where each letter of a text stands in its layer, for any element. */
export const textLinesOf = (layer: FreeformLayer, text: string) =>
  ({
    padding: layer.background ? `${0.18 * layer.fontSize}px ${0.4 * layer.fontSize}px` : '0',
    textAlign: layer.align,
    fontSize: `${layer.fontSize}px`,
    fontWeight: layer.fontWeight,
    lineHeight: layer.lineHeight,
    letterSpacing: `${layer.letterSpacing}em`,
    whiteSpace: 'pre-wrap',
    // Else a title may end with an emoji on a line of its own. Where the user breaks lines,
    // browsers don't balance them.
    textWrap: text.includes('\n') ? 'pretty' : 'balance',
    overflowWrap: 'anywhere',
  }) as const
