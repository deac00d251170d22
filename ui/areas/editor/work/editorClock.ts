import type { Player } from '../../../timeline/player'

/** The time that the editor shows, with the events of a video. The preview moves it on while it plays. */
export class EditorClock extends EventTarget implements Player {
  currentTime = 0
  paused = true

  play() {
    this.#tell('play', { paused: false })
  }

  pause() {
    if (!this.paused) this.#tell('pause', { paused: true })
  }

  /** Goes to another time, and stays there. */
  seek(sec: number) {
    this.pause()
    this.#tell('seeking', { currentTime: Math.max(0, sec) })
  }

  #tell(event: string, change: Partial<Pick<Player, 'currentTime' | 'paused'>>) {
    Object.assign(this, change)
    this.dispatchEvent(new Event(event))
  }
}
