// Drawings of ours, which are pictures in titles.

export const svgAddress = (svg: string) => `data:image/svg+xml,${encodeURIComponent(svg)}`

/** Whatever else a setting holds must not get into the drawing. */
export function hexColor(color: string) {
  const digits = /^\s*#?([0-9a-f]{6})\s*$/i.exec(color)?.[1]
  return `#${digits ?? '000000'}`
}
