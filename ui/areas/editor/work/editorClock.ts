import type { Player } from '../../../timeline/player'

/** The time that the editor shows, with the events of a video. The preview moves it on while it plays. */
export class EditorClock extends EventTarget implements Player {
  currentTime = 0
  paused = true
  /** For hooks that follow a player. */
  readonly ref = { current: this }
  /** Where it returns to from the part that it only shows. */
  #back: number | undefined

  play() {
    if (this.paused) this.#tell('play', { paused: false })
  }

  pause() {
    if (!this.paused) this.#tell('pause', { paused: true })
  }

  toggle() {
    if (this.paused) this.play()
    else this.pause()
  }

  /** Goes to another time, and stays there. */
  seek(sec: number) {
    this.pause()
    this.#tell('seeking', { currentTime: Math.max(0, sec) })
  }

  /** Plays these seconds and returns to where it was, unless the user does something else meanwhile. */
  show(fromSec: number, toSec: number) {
    const back = this.#back ?? (this.paused ? this.currentTime : undefined)
    if (back === undefined) return // the user is watching the video
    this.seek(fromSec)
    this.#back = back
    this.play()
    const follow = () => {
      if (!this.paused && this.currentTime < toSec) return
      for (const event of ['timeupdate', 'pause']) this.removeEventListener(event, follow)
      this.#back = undefined
      if (!this.paused) this.seek(back)
    }
    for (const event of ['timeupdate', 'pause']) this.addEventListener(event, follow)
  }

  /** For the preview: what is seen and heard is so far. */
  advance(sec: number) {
    if (sec !== this.currentTime) this.#tell('timeupdate', { currentTime: sec })
  }

  #tell(event: string, change: Partial<Pick<Player, 'currentTime' | 'paused'>>) {
    Object.assign(this, change)
    this.dispatchEvent(new Event(event))
  }
}
