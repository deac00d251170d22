/*
 * Throws bursts of small cards over the window, drawn on one canvas above the page. `fireConfetti`
 * adds particles to a shared list and starts the frame loop only when that list was empty. `draw`
 * drops the particles that are too old, moves and paints the others, and asks for another frame
 * while some are left. The canvas stays for later bursts and lets clicks through.
 */
import { prefersLessMotion } from '../prefersLessMotion'

interface Burst {
  particleCount: number
  /** Degrees between the outermost directions. */
  spread: number
  /** Where it starts, in shares of the window. */
  origin: { x: number; y: number }
  /** A color that is listed twice is seen twice as often. */
  colors: string[]
}

/** A frame of the fan that flies away. Distances are in pixels, times in milliseconds. */
interface Particle {
  x: number
  y: number
  speedX: number
  speedY: number
  angle: number
  turning: number
  color: string
  bornAt: number
}

const LIFE_MS = 2400
const GRAVITY = 0.0011
/**
 * The share of speed that is left after each millisecond; after a second it is about 22%.
 */
const DRAG = 0.9985

let drawing: CanvasRenderingContext2D | null = null
let particles: Particle[] = []

export function fireConfetti({ particleCount, spread, origin, colors }: Burst): void {
  if (prefersLessMotion()) return
  drawing ??= createLayer()
  // Read before the list grows. A second loop beside a running one would move each particle twice.
  const isFlying = particles.length > 0
  const bornAt = performance.now()
  for (let index = 0; index < particleCount; index++) {
    // Zero is straight up. A spread of 90 gives directions from -45 to 45 degrees, here in
    // radians.
    const direction = ((Math.random() - 0.5) * spread * Math.PI) / 180
    // In pixels per millisecond: a window 900 high gives 30 * 0.042 = 1.26, times 0.5 to 1.5.
    const speed = (0.5 + Math.random()) * Math.sqrt(innerHeight) * 0.042
    particles.push({
      x: origin.x * innerWidth,
      y: origin.y * innerHeight,
      speedX: Math.sin(direction) * speed,
      speedY: -Math.cos(direction) * speed,
      angle: direction,
      turning: (Math.random() - 0.5) * 0.012,
      color: colors[index % colors.length] ?? '',
      bornAt,
    })
  }
  if (!isFlying) requestAnimationFrame((now) => draw(now, now))
}

function createLayer() {
  const canvas = document.createElement('canvas')
  canvas.style.cssText = 'position: fixed; inset: 0; z-index: 9998; pointer-events: none'
  const fillWindow = () => {
    canvas.width = innerWidth
    canvas.height = innerHeight
  }
  fillWindow()
  addEventListener('resize', fillWindow)
  document.body.append(canvas)
  return canvas.getContext('2d')
}

function draw(now: number, before: number) {
  if (!drawing) return
  drawing.clearRect(0, 0, innerWidth, innerHeight)
  particles = particles.filter(({ bornAt }) => now - bornAt < LIFE_MS)
  for (const particle of particles) {
    move(particle, now - before)
    drawFrame(drawing, particle, (now - particle.bornAt) / LIFE_MS)
  }
  if (particles.length > 0) requestAnimationFrame((next) => draw(next, now))
}

function move(particle: Particle, elapsed: number) {
  // Reckoned by time and not by frame, so the flight looks alike at any refresh rate.
  const slowing = DRAG ** elapsed
  particle.speedX *= slowing
  particle.speedY = particle.speedY * slowing + GRAVITY * elapsed
  particle.x += particle.speedX * elapsed
  particle.y += particle.speedY * elapsed
  particle.angle += particle.turning * elapsed
}

function drawFrame(layer: CanvasRenderingContext2D, particle: Particle, age: number) {
  const { x, y, angle, color } = particle
  layer.save()
  // Opaque for three quarters of its life, then fading: at age 0.9 it is 0.4.
  layer.globalAlpha = Math.min(1, 4 * (1 - age))
  layer.translate(x, y)
  layer.rotate(angle)
  layer.scale(Math.cos(angle * 2), 1) // it also turns about its long side
  layer.fillStyle = color
  layer.beginPath()
  layer.roundRect(-9, -16, 18, 32, 3)
  layer.fill()
  layer.fillStyle = '#fffaf6'
  layer.beginPath()
  layer.arc(0, -5, 5, 0, 2 * Math.PI)
  layer.fill()
  layer.restore()
}
