/** More arguments than this are too many for one call. */
const MOST_AT_ONCE = 32_768

/** The settings of a template for the host: base64 of their JSON in UTF-8. */
export function encodeTemplateConfig(config: object): string {
  const bytes = new TextEncoder().encode(JSON.stringify(config))
  let text = ''
  for (let at = 0; at < bytes.length; at += MOST_AT_ONCE) {
    text += String.fromCharCode(...bytes.subarray(at, at + MOST_AT_ONCE))
  }
  return btoa(text)
}
