import { act, type ComponentType, Fragment, type ReactNode } from 'react'
import { createRoot } from 'react-dom/client'
import { onTestFinished } from 'vitest'

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })

/** Draws into the test's document until the test ends. */
export async function render(content: ReactNode): Promise<HTMLElement> {
  const container = document.createElement('div')
  document.body.append(container)
  const root = createRoot(container)
  onTestFinished(async () => {
    await act(async () => root.unmount())
    container.remove()
  })
  await act(async () => root.render(content))
  return container
}

/** What a hook returned last, inside `Around`. */
export async function renderHook<Result>(
  hook: () => Result,
  Around: ComponentType<{ children: ReactNode }> = Fragment,
): Promise<{ current: Result }> {
  const latest = {} as { current: Result }
  await render(
    <Around>
      <HookUser hook={hook} latest={latest} />
    </Around>,
  )
  return latest
}

function HookUser<Result>({ hook, latest }: { hook(): Result; latest: { current: Result } }) {
  latest.current = hook()
  return null
}

/** Types over what a field holds. */
export async function fill(
  field: HTMLInputElement | HTMLTextAreaElement,
  text: string,
): Promise<void> {
  const prototype = Object.getPrototypeOf(field)
  await act(async () => {
    // React puts a setter of its own on the field, which would keep the change from it.
    Object.getOwnPropertyDescriptor(prototype, 'value')?.set?.call(field, text)
    field.dispatchEvent(new Event('input', { bubbles: true }))
  })
}
