import { storage, untilFetched } from '@/runtime'
import { sendAnswers } from '@/services/question/kept-answers'
import { tellUntoldMajor } from '@/services/school/majors'
import { useLearner } from '@/store/learner'
import { sendReports } from './learning-records'

/** Sends what has waited on the phone for the service to hear of it. Few phones have study coins that were paid for, something written, or a promoter. */
export function sendAll(): void {
  void sendReports()
  void sendAnswers()
  tellUntoldMajor()
  if (useLearner().favorMajors.some(({ isUntold }) => isUntold))
    void untilFetched(() => import('@/services/school/picked-intentions')).then(({ renewIntentions }) => renewIntentions())
  if (storage.keys('writings:').length) void untilFetched(() => import('@/services/course/writings')).then(({ sendWritings }) => sendWritings())
  if (storage.keys('promoters:').length) void untilFetched(() => import('@/services/account/promoter')).then(({ tellPromoters }) => tellPromoters())
  if (['coinPurchase:', 'coinReceipts:'].some((kind) => storage.keys(kind).length))
    void untilFetched(() => import('@/services/shop/study-coins')).then(({ restoreCoins }) => restoreCoins())
}
