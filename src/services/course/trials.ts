import type { OrgInfo } from '@/store/records'

const NO_TRIALS = 2

/** The school lets learners try lessons before they buy a course. */
export const hasTrials = ({ auditionType }: Pick<OrgInfo, 'auditionType'>): boolean => auditionType !== NO_TRIALS
