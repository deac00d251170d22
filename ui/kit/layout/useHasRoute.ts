import { useRouter } from '@tanstack/react-router'

/** The frame offers only screens that exist: a link appears with the route of its screen. */
export function useHasRoute(): (path: string) => boolean {
  const { routesByPath } = useRouter()
  return (path) => path in routesByPath
}
