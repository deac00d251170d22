/** Four arcs and a bar, in the colors by which people know it. */
export const GoogleMark = () => (
  <svg aria-hidden="true" viewBox="0 0 24 24" fill="none" strokeWidth="4.4" className="opacity-100">
    <path stroke="#ea4335" d="M18.4 6.7A8.4 8.4 0 0 0 4.5 8.3" />
    <path stroke="#fbbc05" d="M4.6 8a8.4 8.4 0 0 0 0 8" />
    <path stroke="#34a853" d="M4.5 15.7a8.4 8.4 0 0 0 12.9 2.8" />
    <path stroke="#4285f4" d="M17.3 18.6a8.4 8.4 0 0 0 3.1-6.6H12.4" />
  </svg>
)

/**
 * Two shapes, the leaf and the fruit. Both are filled with the current text color, so the mark
 * follows the button in light and dark themes, unlike the fixed colors above. It is hidden from
 * screen readers because the button's text names the provider.
 */
export const AppleMark = () => (
  <svg aria-hidden="true" viewBox="0 0 24 24" fill="currentColor" className="opacity-100">
    <path d="M12.3 7.2c-.1-2.4 1.6-4.4 3.9-4.7.3 2.5-1.7 4.7-3.9 4.7Z" />
    <path d="M19.9 16.6c-1.1 2.6-2.7 4.9-4.5 4.9-1.2 0-1.7-.8-3.2-.8s-2 .8-3.2.8c-2.4 0-5.3-4.5-5.3-8.4 0-3.4 2.2-5.3 4.5-5.3 1.5 0 2.7 1 3.7 1 .9 0 2.3-1.1 4.1-1.1 1.4 0 2.8.7 3.6 1.9-3.2 1.9-2.7 5.9.3 7Z" />
  </svg>
)
