/*
 * Sizes an avatar from a fixed pixel table and puts a generated face behind the picture as its
 * fallback. Both the picture's alt text and the face come from one label.
 */
import { cn } from '../cn'
import { Avatar, AvatarFallback, AvatarImage } from './Avatar'
import { GeneratedFaceAvatar } from './GeneratedFaceAvatar'

const PIXELS = { sm: 32, md: 40, lg: 56, xl: 96 }

interface UserAvatarProps {
  /** The picture is an address. */
  user: { name: string; email: string; image: string | null } | null
  size?: keyof typeof PIXELS
  shape?: 'circle' | 'rounded'
}

/** The user's picture, or a face made from their name. */
export function UserAvatar({ user, size = 'md', shape = 'circle' }: UserAvatarProps) {
  const pixels = PIXELS[size]
  // `||` also skips an empty name, so the email steps in; without a user the label is empty.
  const label = user?.name || user?.email || ''
  // False for a circle, so no corner class is passed on.
  const corners = shape === 'rounded' && 'rounded-lg'
  return (
    <Avatar className={cn(corners)} style={{ width: pixels, height: pixels }}>
      {user?.image && <AvatarImage src={user.image} alt={label} referrerPolicy="no-referrer" />}
      <AvatarFallback className={cn('bg-transparent', corners)}>
        <GeneratedFaceAvatar name={label} size={pixels} className={cn(corners)} />
      </AvatarFallback>
    </Avatar>
  )
}
