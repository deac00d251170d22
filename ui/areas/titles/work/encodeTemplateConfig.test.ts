/*
 * Decodes the base64 as UTF-8 again; the 200,000 letters of the image need several chunks of
 * 32,768 bytes.
 */
import { expect, test } from 'vitest'
import { encodeTemplateConfig } from './encodeTemplateConfig'

test('settings with accents, emoji and large images arrive as they are', () => {
  const config = { text: 'Đẹp 😳', image: 'ậ'.repeat(200_000) }
  const decoded = Buffer.from(encodeTemplateConfig(config), 'base64').toString()
  expect(JSON.parse(decoded)).toEqual(config)
})
