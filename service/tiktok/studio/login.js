import { pageData } from './dom.js'

// Signs in as the user would, when a test says so.
const input = document.querySelector('input')
if (pageData.signIn && input) {
  input.value = pageData.signIn
  input.form?.requestSubmit()
}
