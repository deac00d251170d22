/*
 * Draws a round avatar from nothing but a name, so no picture has to be stored or loaded. The name
 * is hashed to a number, and that one number picks both the eyes and the background colour. The
 * length and order of the two lists therefore matter as much as the hash: a change to any of them
 * gives names another look.
 */
import type { ReactNode } from 'react'
import { cn } from '../cn'

// biome-ignore format: a palette, not a list to read
const AVATAR_COLORS = [
  '#ec4899', '#f43f5e', '#f97316', '#f59e0b', '#eab308', '#84cc16', '#10b981',
  '#14b8a6', '#06b6d4', '#0ea5e9', '#3b82f6', '#6366f1', '#8b5cf6', '#a855f7', '#d946ef',
]

/** Pairs of eyes, each with the size of its drawing. */
const AVATAR_FACES: { viewBox: string; eyes: ReactNode }[] = [
  {
    viewBox: '0 0 63 15',
    eyes: (
      <>
        <circle cx="7.2" cy="7.2" r="7.2" />
        <circle cx="55.2" cy="7.2" r="7.2" />
      </>
    ),
  },
  {
    viewBox: '0 0 71 23',
    eyes: (
      <>
        <rect x="8" width="7" height="23" rx="3.5" />
        <rect y="8" width="23" height="7" rx="3.5" />
        <rect x="55.2" width="7" height="23" rx="3.5" />
        <rect x="47.3" y="8" width="23" height="7" rx="3.5" />
      </>
    ),
  },
  {
    viewBox: '0 0 82 8',
    eyes: (
      <>
        <rect x="0.07" y="0.16" width="6.9" height="6.9" rx="3.5" />
        <rect x="7.9" y="0.16" width="20.7" height="6.9" rx="3.5" />
        <rect x="53.1" y="0.16" width="20.7" height="6.9" rx="3.5" />
        <rect x="74.7" y="0.16" width="6.9" height="6.9" rx="3.5" />
      </>
    ),
  },
  {
    viewBox: '0 0 63 9',
    eyes: (
      <path
        d="M2.5 6.2C5 .8 16 .8 18.5 6.2M44.5 6.2C47 .8 58 .8 60.5 6.2"
        fill="none"
        stroke="currentColor"
        strokeWidth="5"
        strokeLinecap="round"
      />
    ),
  },
]

/** The same on every machine, so that a user keeps their face. */
export function nameHash(text: string): number {
  let hash = 0
  for (let index = 0; index < text.length; index++) {
    // Steps by UTF-16 unit but reads whole code points, so an emoji counts once in full and once
    // more as its second half; a `for...of` loop would give other hashes. `| 0` wraps to 32 bits.
    // For "abc": 97, then 97 * 31 + 98 = 3105, then 3105 * 31 + 99 = 96354.
    hash = (hash * 31 + (text.codePointAt(index) as number)) | 0
  }
  return Math.abs(hash)
}

/**
 * Needs a list that isn't empty and a hash that isn't negative. 96354 takes face 2 of 4 and colour
 * 9 of 15, counted from 0.
 */
const pick = <Item,>(items: Item[], hash: number) => items[hash % items.length] as Item

interface GeneratedFaceAvatarProps {
  name: string
  /** In pixels. */
  size?: number
  showInitial?: boolean
  className?: string
}

/** A face and a colour that follow from the name. */
export function GeneratedFaceAvatar(props: GeneratedFaceAvatarProps) {
  const { size = 40, showInitial = true, className } = props
  const name = props.name || '?'
  const hash = nameHash(name)
  const { viewBox, eyes } = pick(AVATAR_FACES, hash)
  // Destructuring takes a whole code point, where `name[0]` would cut an emoji in half.
  const [initial = ''] = name
  return (
    <span
      aria-hidden
      className={cn(
        'flex shrink-0 forced-color-adjust-none select-none flex-col items-center justify-center rounded-full bg-linear-to-br from-white/25 to-transparent text-white',
        className,
      )}
      style={{ width: size, height: size, backgroundColor: pick(AVATAR_COLORS, hash) }}
    >
      <svg aria-hidden viewBox={viewBox} className="w-1/2 fill-current">
        {eyes}
      </svg>
      {showInitial && (
        <span
          className="font-bold leading-none"
          style={{ fontSize: 0.26 * size, marginTop: 0.06 * size }}
        >
          {initial.toUpperCase()}
        </span>
      )}
    </span>
  )
}
