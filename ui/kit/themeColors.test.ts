/*
 * Reads the colours from the text of `theme.css` and checks that they contrast enough in both
 * themes: 4.5 to 1 for text, 3 to 1 for controls. Each pair has a name, and the names of the weak
 * ones are gathered, so that one run shows them all.
 */
import { expect, test } from 'vitest'
import css from './theme.css?raw'

type Color = number[]
type Colors = Record<string, Color>

/**
 * The first part, before the first heading, is dropped. A heading that no longer matches leaves an
 * empty text, and the first colour asked for then fails.
 */
const [, light = '', dark = ''] = css.split(/^(?::root,\n\.dark,\n\.light|\.dark) \{$/m)

/**
 * Takes only lines indented by two spaces with six hex digits: `--card: #ff8000;` gives `card` as
 * [255, 128, 0].
 */
const colorsOf = (block: string): Colors =>
  Object.fromEntries(
    Array.from(block.matchAll(/^ {2}--([\w-]+): #(\w{6});$/gm), ([, name, hex = '']) => [
      name,
      [0, 2, 4].map((at) => Number.parseInt(hex.slice(at, at + 2), 16)),
    ]),
  )

/**
 * From 0 for black to 1 for white. The parts are made linear before they are weighted: 10 / 255 is
 * about 0.039, below the bend, and becomes about 0.003.
 */
const luminance = (color: Color) => {
  const [red = 0, green = 0, blue = 0] = color.map((part) => {
    const value = part / 255
    return value <= 0.04045 ? value / 12.92 : ((value + 0.055) / 1.055) ** 2.4
  })
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue
}

/**
 * The order of the two doesn't matter. White and black give 1.05 / 0.05 = 21, equal colours 1.
 */
const contrast = (one: Color, other: Color) => {
  const [darker = 0, lighter = 0] = [luminance(one), luminance(other)].sort((a, b) => a - b)
  return (lighter + 0.05) / (darker + 0.05)
}

/**
 * What a half-transparent colour looks like on a surface: 200 over 100 with a share of 0.08 gives
 * 16 + 92 = 108.
 */
const mix = (over: Color, under: Color, share: number) =>
  over.map((part, index) => part * share + (under[index] ?? 0) * (1 - share))

const SURFACES = ['background', 'card', 'popover', 'muted', 'sidebar']
const MEANINGS = ['destructive', 'info', 'success', 'warning']

test.each([
  ['light', colorsOf(light), 0.08],
  ['dark', { ...colorsOf(light), ...colorsOf(dark) }, 0.16],
])('in the %s theme every text and every control stands out', (_theme, colors, tint) => {
  const of = (name: string) => colors[name] ?? expect.fail(`There is no color "${name}".`)
  const white = [255, 255, 255]
  const texts: [string, Color, Color][] = [
    ['white on destructive', white, of('destructive')],
    ...['primary', 'secondary', 'accent', 'sidebar-accent'].map((name): [string, Color, Color] => [
      `on ${name}`,
      of(`${name}-foreground`),
      of(name),
    ]),
    ...[...SURFACES, 'secondary', 'accent', 'sidebar-accent'].flatMap(
      (surface): [string, Color, Color][] => [
        [`text on ${surface}`, of('foreground'), of(surface)],
        [`quiet text on ${surface}`, of('muted-foreground'), of(surface)],
      ],
    ),
    ['very quiet text on muted', mix(of('muted-foreground'), of('muted'), 0.72), of('muted')],
    ...SURFACES.flatMap((surface): [string, Color, Color][] => [
      [`primary text on ${surface}`, of('primary'), of(surface)],
      ...MEANINGS.map((name): [string, Color, Color] => [
        `${name} badge on ${surface}`,
        of(`${name}-foreground`),
        mix(of(name), of(surface), tint),
      ]),
    ]),
  ]
  const controls = SURFACES.flatMap((surface) =>
    ['input', 'ring', ...MEANINGS].map((name): [string, Color, Color] => [
      `${name} on ${surface}`,
      of(name),
      of(surface),
    ]),
  )
  const tooWeak = [
    ...texts.filter(([, text, surface]) => contrast(text, surface) < 4.5),
    ...controls.filter(([, control, surface]) => contrast(control, surface) < 3),
  ].map(([name]) => name)
  expect(tooWeak).toEqual([])
})
