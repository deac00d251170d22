import band from './band.svg?raw'
import box from './box.svg?raw'
import figure from './figure.svg?raw'

/** The colour of the paper in the drawings, which the user's own takes the place of. */
const PAPER = /#c0ffee/g

const address = (svg: string) => `data:image/svg+xml,${encodeURIComponent(svg)}`

/** Whatever else a setting holds must not get into the drawing. */
const hexColor = (color: string) => {
  const digits = /^\s*#?([0-9a-f]{6})\s*$/i.exec(color)?.[1]
  return `#${digits ?? '000000'}`
}

/** The address of a picture of the paper strip in this colour. */
export const tornBand = (color: string) => address(band.replace(PAPER, hexColor(color)))

export const tornBox = (color: string) => address(box.replace(PAPER, hexColor(color)))

/** The doodles on the strip. */
export const TORN_DEFAULT_FIGURE = address(figure)
