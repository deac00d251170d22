import type { Page } from 'puppeteer-core'

interface Application {
  service: {
    address: string
    /** What the application opens in the browser in place of this address. */
    addressForUser(address: string): Promise<string>
  }
  page: Page
}

/** Signs a user in to the application's online service, and answers their token. */
export async function signIn({ service, page }: Application, name?: string): Promise<string> {
  const ask = async (path: string, init?: RequestInit) =>
    (await fetch(`${service.address}/server/device/${path}`, init)).json()
  const { code, verificationUrl } = await ask('initiate', { method: 'POST', body: '{}' })
  await approve(await service.addressForUser(verificationUrl), name)
  const { sessionToken } = await ask(`check?code=${code}`)
  await page.evaluate(async (token) => {
    await api.secrets.save(token)
    localStorage.setItem('quorvane:onboarding-complete', 'true')
    localStorage.setItem('quorvane:language', 'en')
  }, sessionToken)
  return sessionToken
}

/** Lets a computer sign in, as one press in the browser does. */
export async function approve(address: string, name = 'Lan') {
  const page = await (await fetch(address)).text()
  const [, formToken = ''] = /name="formToken" value="(\w+)"/.exec(page) ?? []
  const body = new URLSearchParams({ formToken, answer: 'allow', name, email: '' })
  await fetch(address, { method: 'POST', body })
}
