/*
 * Passes two operations on to the host, each with its own argument first and the session second.
 */
import type { QuotaAccount, UploadStartRequest } from '../../../../common/tiktok'
import { recordOperation } from '../../../client/ipcClient'
import { API_BASE } from '../../../online/service'
import { getSessionToken } from '../../../online/session'

/** With this the host calls the online service on the user's behalf. */
const apiSession = () => ({ token: getSessionToken() ?? '', apiBaseUrl: API_BASE })

const uploadStart = recordOperation('tiktok:upload_start')
/**
 * The session is read at each call, so signing in or out counts from the next one.
 */
export const invokeTiktokUploadStart = (job: UploadStartRequest) => uploadStart(job, apiSession())

const dailyQuota = recordOperation('tiktok:daily_quota')
export const invokeTiktokDailyQuota = (accounts?: QuotaAccount[]) =>
  dailyQuota({ accounts }, apiSession())
