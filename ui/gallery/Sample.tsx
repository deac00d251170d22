import { type ReactNode, useState } from 'react'
import { Button } from '../kit/controls/Button'

/** A page of the gallery that lists controls. */
export const Samples = ({ title, children }: { title?: string; children: ReactNode }) => (
  <main className="mx-auto grid max-w-6xl gap-8 p-6">
    {title && <h1 className="sr-only">{title}</h1>}
    {children}
  </main>
)

/** One control in some of its states. */
export const Sample = ({ title, children }: { title: string; children: ReactNode }) => (
  <section className="grid gap-3">
    <h2 className="font-heading font-semibold text-muted-foreground text-sm">{title}</h2>
    <div className="flex flex-wrap items-start gap-3">{children}</div>
  </section>
)

interface ScenesProps<Scene> {
  scenes: Record<string, Scene>
  /** Gives the fake host and service what the scene needs, before it is drawn. */
  prepare?(scene: Scene): void
  children(scene: Scene, name: string): ReactNode
}

/** A page of the gallery that shows whole screens, one scene at a time. */
export function Scenes<Scene>({ scenes, prepare, children }: ScenesProps<Scene>) {
  const names = Object.keys(scenes)
  const open = (name = '') => {
    const scene = scenes[name] as Scene
    prepare?.(scene)
    return { name, scene }
  }
  const [current, setCurrent] = useState(() => open(names[0]))
  return (
    <div className="flex h-full flex-col">
      <div data-slot="scenes" className="flex flex-wrap gap-1 border-b p-1">
        {names.map((name) => (
          <Button
            key={name}
            size="xs"
            variant={name === current.name ? 'secondary' : 'ghost'}
            onClick={() => setCurrent(open(name))}
          >
            {name}
          </Button>
        ))}
      </div>
      <div key={current.name} className="min-h-0 flex-1">
        {children(current.scene, current.name)}
      </div>
    </div>
  )
}
