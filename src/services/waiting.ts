/** What waits on the phone until the service has heard of it. */
export { sendAnswers } from './answering/kept-answers'
export { sendReports } from './learning-reports'
