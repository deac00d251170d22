/*
 * Checks where the keyboard goes when a screen gets its heading only after focusScreen has run.
 */
import { beforeEach, expect, test } from 'vitest'
import { focusScreen } from './focusScreen'

const find = (selector: string) => document.querySelector(selector) as HTMLElement
/**
 * Mutation observers are called before the next timer, so after this wait the late heading has
 * been noticed.
 */
const showHeading = async () => {
  find('main').innerHTML = '<div><h1>Title</h1></div>'
  await new Promise((resolve) => setTimeout(resolve))
}

// With no heading yet, the screen itself takes the focus.
beforeEach(() => {
  document.body.innerHTML = '<nav><button></button></nav><main></main>'
  focusScreen()
  expect(document.activeElement).toBe(find('main'))
})

test('the keyboard goes on at a heading that appears late', async () => {
  await showHeading()
  expect(document.activeElement).toBe(find('h1'))
})

test('it stays where the user has taken it meanwhile', async () => {
  find('button').focus()
  await showHeading()
  expect(document.activeElement).toBe(find('button'))
})
