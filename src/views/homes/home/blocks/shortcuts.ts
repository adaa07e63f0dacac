/*
 * Builds the shortcuts of the home page. Most are fixed, but the daily and the chapter practice
 * get their target from what the learner last practised, which is why `shortcuts` is a function of
 * the home module. It reads `data` at the moment of the call, so a later answer shows only once it
 * is called again.
 */
import type { Target } from '@/page'
import { chapterPractice, dailyPractice } from '@/services/question/practice'
import type { useHomeModule } from '../home-module'

/**
 * The target's fields lie beside the label and picture, so a practice target can be spread
 * straight into an entry.
 */
export interface Shortcut extends Target {
  label: string
  picture: string
  /** The picture's whole address, in place of its name. */
  icon?: string
  /** Open to guests. */
  allow?: boolean
  /**
   * A short text such as the one on `free`; the others here have none.
   */
  badge?: string
}

/** Those of layout 1, in its order. */
export const shortcuts = ({ lastDaily, lastChapter }: ReturnType<typeof useHomeModule>) =>
  ({
    study: { label: '我的课程', picture: 'myCourse', to: '/views/study/study', allow: true },
    free: { label: '免费领课', picture: 'lingke', to: '/packages/course/views/freeCourses/freeCourses', badge: '限免' },
    courses: { label: '选课报名', picture: 'xuanke', to: '/packages/home/pages/courses/courses?type=5', allow: true },
    dates: { label: '考试时间', picture: 'shijian', to: '/packages/home/pages/examination/examination?tab=a', allow: true },
    news: { label: '资讯动态', picture: 'dongtai', to: '/packages/home/pages/examination/examination?tab=0', allow: true },
    files: { label: '资料下载', picture: 'ziliao', to: '/packages/course/views/pagesCourse/pagesCourse', allow: true },
    daily: { label: '每日一练', picture: 'meiri', ...dailyPractice(lastDaily.data) },
    chapters: { label: '章节练习', picture: 'zhangjie', ...chapterPractice(lastChapter.data) },
    lives: { label: '近期直播', picture: 'myzhibo', to: '/packages/home/pages/courses/courses?type=2', allow: true },
    lectures: { label: '面授讲座', picture: 'mianshou', to: '/packages/course/views/faceCourse/faceList/faceList', allow: true },
  }) satisfies Record<string, Shortcut>
