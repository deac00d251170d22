const LONGEST_CODE = 40

/** The code that somebody typed, or that stands in the link which they pasted; null when it can't be one. */
export function parseReferralCode(text: string): string | null {
  const [, inLink] = /[?&]ref=([^&#\s]+)/.exec(text) ?? []
  const code = (inLink ?? text).trim().toLowerCase()
  return code && code.length <= LONGEST_CODE && !/[\s/?&#=]/.test(code) ? code : null
}
