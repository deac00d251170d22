import { focusScreen } from './focusScreen'

const CONTROLS =
  ':is(button, input, textarea, [tabindex="0"]):not(:disabled, [tabindex="-1"], [aria-hidden=true])'

/**
 * Goes to a control as its `ref`. When the control is removed while the keyboard is on it, that goes on at what
 * takes its place, or else nearby, unless somebody has led it elsewhere.
 */
export function handOnFocus(control: HTMLElement | null) {
  return () => {
    if (!control?.matches(':focus-visible')) return
    const places = [...placesAround(control)]
    setTimeout(() => {
      for (const { place, index } of places) {
        if (document.activeElement !== document.body) return
        const controls = findControls(place)
        const next = controls[index] ?? controls.at(-1) ?? place
        next.focus() // does nothing where that has gone too, is hidden, or is no step
      }
      if (document.activeElement === document.body) focusScreen()
    })
    ignoreHeldKey()
  }
}

/** Whoever still holds the key that pressed the control doesn't mean the next one. */
function ignoreHeldKey() {
  const ignore = (event: KeyboardEvent) => {
    if (event.repeat) event.preventDefault()
  }
  addEventListener('keydown', ignore, true)
  addEventListener('keyup', () => removeEventListener('keydown', ignore, true), { once: true })
}

/** From the inside out, up to a step of a canvas or to what the screen's heading is in. */
function* placesAround(control: HTMLElement) {
  let place = control.parentElement
  while (place && !place.querySelector('h1')) {
    yield { place, index: findControls(place).indexOf(control) }
    if (place.hasAttribute('tabindex')) return
    place = place.parentElement
  }
}

const findControls = (place: HTMLElement) => [...place.querySelectorAll<HTMLElement>(CONTROLS)]
