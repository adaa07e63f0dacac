import type { Id } from '@/utils/ids'
import { request, type Flags, type Params, type Reply } from './request'

/** The years of a subject's knowledge points; those of the latest have no entry. */
export const getKnowYears = ({ subjectId }: Params, flags?: Flags): Promise<Reply<{ id: Id; year: string }[]>> =>
  request(`/api-pro/exam/know/knowYear/${subjectId}`, { data: { subjectId } }, flags)
