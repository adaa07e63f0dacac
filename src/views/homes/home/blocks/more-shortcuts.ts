/*
 * Further shortcuts with fixed targets, which need no data of the learner. Only `myLives` lacks
 * `allow`, so it isn't open to guests.
 */
import type { Shortcut } from './shortcuts'

export const moreShortcuts = {
  books: { label: '购买书籍', picture: 'shuji', to: '/packages/course/views/bookCourse/bookListCourse/bookListCourse', allow: true },
  teachers: { label: '专业师资', picture: 'shizi', to: '/packages/home/pages/teacherTeam/teacherTeam', allow: true },
  myLives: { label: '我的直播', picture: 'myzhibo', to: '/packages/me/views/myCourse/myCourse?active=0' },
} satisfies Record<string, Shortcut>
