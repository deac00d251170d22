const COUNT_UP_MS = 800
const COUNT_DOWN_MS = 1000
/** When the new number appears while the old one still drifts away. */
const NEXT_AFTER_MS = 750
const PARTICLES = 64
const GREYS = ['rgb(212 212 212)', 'rgb(163 163 163)', 'rgb(115 115 115)', 'rgb(229 229 229)']

const between = (min: number, max: number) => min + Math.random() * (max - min)

/** Shows each number on the way. The returned function ends it where it is. */
function count(from: number, to: number, ms: number, show: (value: number) => void): () => void {
  const begun = performance.now()
  let next = requestAnimationFrame(function step(now) {
    const left = 1 - Math.min(Math.max((now - begun) / ms, 0), 1)
    show(to - (to - from) * left ** 3)
    if (left > 0) next = requestAnimationFrame(step)
  })
  return () => cancelAnimationFrame(next)
}

export const countUp = (from: number, to: number, show: (value: number) => void) =>
  count(from, to, COUNT_UP_MS, show)

/** The old number dissolves into dust, and the new one counts down from it. */
export function dissolve(
  number: HTMLElement,
  from: number,
  to: number,
  show: (value: number) => void,
): () => void {
  const dust = makeDust(number)
  const fading = number.animate(
    [
      { opacity: 1, filter: 'blur(0)', scale: 1, easing: 'ease-in' },
      { opacity: 0, filter: 'blur(8px)', scale: 0.85, offset: 0.55 / 1.05 },
      { opacity: 0, filter: 'blur(0)', scale: 1, offset: NEXT_AFTER_MS / 1050 },
      { opacity: 1, filter: 'blur(0)', scale: 1 },
    ],
    1050,
  )
  let stopCounting = () => {}
  const timer = setTimeout(() => {
    stopCounting = count(from, to, COUNT_DOWN_MS, show)
  }, NEXT_AFTER_MS)
  return () => {
    clearTimeout(timer)
    stopCounting()
    fading.cancel()
    dust.remove()
  }
}

/** It lies over the number, and goes once the last grain has flown away. */
function makeDust(number: HTMLElement): HTMLElement {
  const dust = document.createElement('span')
  dust.ariaHidden = 'true'
  dust.className = 'pointer-events-none absolute inset-0'
  const flights = Array.from({ length: PARTICLES }, (_, index) => {
    const grain = document.createElement('span')
    const size = between(1.5, 4)
    const color = GREYS[Math.floor(Math.random() * GREYS.length)]
    Object.assign(grain.style, {
      position: 'absolute',
      borderRadius: '50%',
      willChange: 'transform, opacity',
      left: `${between(0, 100)}%`,
      top: `${between(0, 100)}%`,
      width: `${size}px`,
      height: `${size}px`,
      background: color,
      boxShadow: `0 0 6px ${color}`,
    })
    dust.append(grain)
    const end = `translate(${between(10, 100)}px, ${between(-110, -40)}px) rotate(${between(-180, 180)}deg) scale(${between(0.1, 0.9)})`
    return () =>
      grain.animate([{ opacity: 1 }, { opacity: 0, transform: end }], {
        duration: 1400,
        delay: index * 8,
        easing: 'ease-out',
        fill: 'both',
      }).finished
  })
  number.parentElement?.append(dust)
  Promise.all(flights.map((fly) => fly())).then(
    () => dust.remove(),
    () => {}, // removed before
  )
  return dust
}
