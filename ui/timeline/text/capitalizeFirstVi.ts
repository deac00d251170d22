/** Speech is written down in small letters. */
export function capitalizeFirstVi(text: string) {
  const [first = '', ...others] = text.trim()
  return first.toLocaleUpperCase('vi') + others.join('')
}
