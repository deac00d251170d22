import type { Page } from 'puppeteer-core'

/** Signs a user in to the application's online service. */
export async function signIn({ service, page }: { service: { address: string }; page: Page }) {
  const ask = async (path: string, init?: RequestInit) =>
    (await fetch(`${service.address}/server/device/${path}`, init)).json()
  const { code, verificationUrl } = await ask('initiate', { method: 'POST', body: '{}' })
  await approve(verificationUrl)
  const { sessionToken } = await ask(`check?code=${code}`)
  await page.evaluate(async (token) => {
    await api.secrets.save(token)
    localStorage.setItem('quorvane:onboarding-complete', 'true')
    localStorage.setItem('quorvane:language', 'en')
  }, sessionToken)
}

/** Lets a computer sign in, as one press in the browser does. */
export async function approve(verificationUrl: string) {
  const page = await (await fetch(verificationUrl)).text()
  const [, formToken = ''] = /name="formToken" value="(\w+)"/.exec(page) ?? []
  const body = new URLSearchParams({ formToken, answer: 'allow', name: 'Lan', email: '' })
  await fetch(verificationUrl, { method: 'POST', body })
}
