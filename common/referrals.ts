// What the online service answers about referrals, and about collaborators, who earn with them.
// Hardly any field gives way when it can't be used: a sum that lacks something would be a wrong one.

import { z } from 'zod'
import { flag, maybe, number, text } from './checks'

export const REFERRAL_CODE_MAX = 24
export const REFERRAL_CODE_PATTERN = /^[a-z0-9][a-z0-9-]{3,23}$/

export const myReferral = z.object({
  /** Empty until the user has one, as is the link. */
  code: text,
  link: text,
  /** Whether the user has entered somebody's code. */
  hasReferrer: maybe(flag),
  /** Nothing is sold here, so there will never be a link. */
  standIn: maybe(flag),
})
export type MyReferral = z.infer<typeof myReferral>

const conversion = z.object({
  orderId: text,
  planName: text,
  /** "yearly", or else monthly; none for what is bought once. */
  period: maybe(text),
  amountVnd: number,
  /** An ISO date, as all dates here. */
  createdAt: text,
})
export type Conversion = z.infer<typeof conversion>

/** What was sold through the user's link. */
export const referralConversions = z.object({
  /** So many of each kind of plan. */
  base: number,
  standard: number,
  premium: number,
  conversions: z.array(conversion),
})
export type ReferralConversions = z.infer<typeof referralConversions>

const referee = z.object({
  userId: text,
  name: text.catch(''),
  email: text.catch(''),
  joinedAt: text,
  purchases: number,
  lastPlanName: text.nullable(),
})
export type Referee = z.infer<typeof referee>

/** Who has signed up through the user's link. */
export const referees = z.object({
  users: z.array(referee),
  total: number,
  /** So many of them have bought something. */
  purchased: number,
})
export type Referees = z.infer<typeof referees>

export const collaboratorProfile = z.object({
  userId: text,
  /** 1 directly below the service. */
  level: number,
  /** No rate below is higher. */
  commissionPercent: number,
  /** Who is above; null directly below the service. */
  parentName: text.nullable(),
  referralLink: text,
  canAddDownline: flag,
  maxLevel: number,
})
export type CollaboratorProfile = z.infer<typeof collaboratorProfile>

/** A collaborator somewhere below the user. */
export const downlineNode = z.object({
  userId: text,
  /** Directly above. */
  parentUserId: text,
  level: number,
  name: text.catch(''),
  email: text.catch(''),
  status: z.enum(['active', 'removed', 'left']),
  commissionPercent: number,
  /** Of this collaborator and all below. */
  stats: z.object({
    orders: number,
    revenueVnd: number,
    /** What the user got of it. */
    commissionVnd: number,
  }),
  joinedAt: text,
})
export type DownlineNode = z.infer<typeof downlineNode>

export const downlineInvite = z.object({
  id: text,
  email: text,
  commissionPercent: number,
  /** "pending" while it can be accepted. */
  status: text,
})
export type DownlineInvite = z.infer<typeof downlineInvite>

export const commissionEntry = z.object({
  id: text,
  planName: text,
  /** How far below the user the seller is; 0 for a sale of their own. */
  depth: number,
  ratePercent: number,
  commissionVnd: number,
  createdAt: text,
})
export type CommissionEntry = z.infer<typeof commissionEntry>

export const commissions = z.object({
  /** Of a month or of all time, by what has become of it. */
  summary: z.object({
    availableVnd: number,
    requestedVnd: number,
    approvedVnd: number,
    paidVnd: number,
  }),
  entries: z.array(commissionEntry),
})
export type Commissions = z.infer<typeof commissions>

export const payout = z.object({
  id: text,
  amountVnd: number,
  bankName: text.nullable(),
  bankAccount: text.nullable(),
  status: z.enum(['requested', 'approved', 'rejected', 'paid']),
  requestedAt: text,
})
export type Payout = z.infer<typeof payout>

export const payouts = z.object({
  payouts: z.array(payout),
  /** What a withdrawal would take now: all there is. */
  availableVnd: number,
})
export type Payouts = z.infer<typeof payouts>

export const bankDetails = z.object({
  bankName: text.trim().min(1).max(255),
  bankAccount: text.trim().min(4).max(40),
  bankHolder: text.trim().min(1).max(255),
})
export type BankDetails = z.infer<typeof bankDetails>

export const collaboratorApplication = z.object({
  status: z.enum(['pending', 'approved', 'rejected']),
  createdAt: text,
  /** What the reviewer says of it. */
  adminNote: text.nullable(),
})
export type CollaboratorApplication = z.infer<typeof collaboratorApplication>

export const applicationAnswer = z.object({
  /** Null for who has never applied. */
  application: collaboratorApplication.nullable(),
  canApply: flag,
})
export type ApplicationAnswer = z.infer<typeof applicationAnswer>

export const newApplication = z.object({
  fullName: text.trim().min(2).max(255),
  phone: text.trim().min(8).max(32),
  note: text.trim().max(2000).nullable(),
})
export type NewApplication = z.infer<typeof newApplication>
