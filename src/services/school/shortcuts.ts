/*
 * Ties the label of a home page shortcut to the picture it is drawn with and the page it opens; a
 * label without an entry gives undefined, which `Partial` makes callers reckon with.
 */
import type { PageAddress } from '@/runtime'

interface Shortcut {
  /**
   * A bare name, without folder or extension, so it is no address by itself.
   */
  picture: string
  /**
   * May carry a query, by which two shortcuts share a page: 考试动态 and 考试时间 differ only in `tab`,
   * 选课报名 and 近期直播 only in `type`.
   */
  to: PageAddress
}

/** What learners can put on their home page, by its label. */
export const shortcuts: Partial<Record<string, Shortcut>> = {
  免费领课: { picture: 'lingke', to: '/packages/course/views/freeCourses/freeCourses' },
  考试动态: { picture: 'dongtai', to: '/packages/home/pages/examination/examination?tab=0' },
  每日一练: { picture: 'meiri', to: '/packages/exam/everyDay/everyDay' },
  资料下载: { picture: 'ziliao', to: '/packages/course/views/pagesCourse/pagesCourse' },
  专业师资: { picture: 'shizi', to: '/packages/home/pages/teacherTeam/teacherTeam' },
  我的课程: { picture: 'myCourse', to: '/views/study/study' },
  选课报名: { picture: 'xuanke', to: '/packages/home/pages/courses/courses?type=5' },
  题库: { picture: 'tiku', to: '/views/exam/home/newHome' },
  面授讲座: { picture: 'mianshou', to: '/packages/course/views/faceCourse/faceList/faceList' },
  联系客服: { picture: 'lianxi', to: '/packages/me/pages/help/help' },
  我的消息: { picture: 'xiaoxi', to: '/packages/me/pages/message/message' },
  我的收藏: { picture: 'shoucang', to: '/packages/shop/pages/users/user_goods_collection/index' },
  我的协议: { picture: 'xieyi', to: '/packages/me/views/agreement/agreement' },
  答疑: { picture: 'dayi', to: '/packages/course/views/videoQuestion/videoQuestion' },
  考试时间: { picture: 'shijian', to: '/packages/home/pages/examination/examination?tab=a' },
  章节练习: { picture: 'zhangjie', to: '/packages/exam/chapter/chapter' },
  近期直播: { picture: 'myzhibo', to: '/packages/home/pages/courses/courses?type=2' },
}
