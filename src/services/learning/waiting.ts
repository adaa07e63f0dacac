/** What waits on the phone until the service has heard of it. */
export { sendAnswers } from '@/services/question/kept-answers'
export { sendReceipts } from '@/services/shop/study-coins'
export { sendReports } from './learning-reports'
