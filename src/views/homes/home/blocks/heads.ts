import type { PageAddress } from '@/runtime'

/** What stands above a list of the home page, and leads to all of it. */
export interface Head {
  title: string
  more: string
  to: PageAddress
}

export const heads = {
  lives: { title: '近期直播', more: '更多直播', to: '/packages/home/pages/live/live?index=0' },
  lectures: { title: '面授讲座', more: '更多讲座', to: '/packages/course/views/faceCourse/faceList/faceList' },
  news: { title: '热门资讯', more: '更多资讯', to: '/packages/home/pages/examination/examination?tab=1' },
  courses: { title: '精品课程', more: '更多课程', to: '/packages/home/pages/courses/courses?type=5' },
  teachers: { title: '专业师资', more: '更多老师', to: '/packages/home/pages/teacherTeam/teacherTeam' },
} satisfies Record<string, Head>
