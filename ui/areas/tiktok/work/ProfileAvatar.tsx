/*
 * Shows an account's picture, or a plain user icon as its fallback.
 */
import { User } from 'lucide-react'
import { Avatar, AvatarFallback, AvatarImage } from '../../../kit/layout/Avatar'

interface ProfileAvatarProps {
  /**
   * With null or an empty string no image is rendered, which leaves the icon.
   */
  url: string | null
  className?: string
}

/** The picture of a TikTok account. */
export const ProfileAvatar = ({ url, className }: ProfileAvatarProps) => (
  <Avatar className={className}>
    {url && <AvatarImage src={url} alt="" referrerPolicy="no-referrer" />}
    <AvatarFallback>
      <User aria-hidden className="size-1/2 text-muted-foreground" />
    </AvatarFallback>
  </Avatar>
)
