/** The name of a channel in what the user has typed or pasted; null where there can be none. */
export function parseChannelInput(input: string): string | null {
  const text = input.trim()
  const [, linked] = /tiktok\.com\/@([^/?#\s]+)/i.exec(text) ?? []
  const name = text.startsWith('@') ? text.slice(1) : (linked ?? text)
  return /^[^\s/]+$/.test(name) ? name : null
}

export const tiktokVideoPageUrl = (name: string, videoId: string): string =>
  `https://www.tiktok.com/@${name}/video/${videoId}`
