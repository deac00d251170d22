import { createContext, useContext } from 'react'
import type { SessionUser } from './account'

interface SignedIn {
  /** Null while nobody is signed in. */
  user: SessionUser | null
  /** Asks first where that would end something. */
  signOut(): void
}

export const SignedInContext = createContext<SignedIn>({ user: null, signOut() {} })

export const useSignedIn = (): SignedIn => useContext(SignedInContext)
