import { hexColor, svgAddress } from '../drawings'
import band from './band.svg?raw'
import box from './box.svg?raw'
import figure from './figure.svg?raw'

/** The colour of the paper in the drawings, which the user's own takes the place of. */
const PAPER = /#c0ffee/g

/** The address of a picture of the paper strip in this colour. */
export const tornBand = (color: string) => svgAddress(band.replace(PAPER, hexColor(color)))

export const tornBox = (color: string) => svgAddress(box.replace(PAPER, hexColor(color)))

/** The doodles on the strip. */
export const TORN_DEFAULT_FIGURE = svgAddress(figure)
