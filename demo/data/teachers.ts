import { PUBLIC_COURSE, SELF_STUDY } from './schools'

export interface Teacher {
  teacherId: number
  teacherName: string
  teacherIcon: string
  /** Empty for a newcomer: the school has no photo of them either, and they give no live lessons yet. */
  teacherDesc: string
  /** Badge in the list of top teachers. */
  tag: string
  /** Categories of majors that they teach. */
  categories: number[]
}

const rows: [name: string, tag: string, categories: number[], desc: string][] = [
  ['许知澜', '金牌讲师', [11, 15], '从事工程管理教学十二年，擅长把法规条文讲成工地上的故事，课程节奏清晰，重点突出。'],
  ['顾予安', '人气讲师', [11, 14, 15], '注册造价与经济类双方向讲师，案例题拆解细致，带学员从读题开始建立得分思路。'],
  ['沈砚秋', '', [11, 12, 15], '曾任项目安全主管，熟悉一线现场，讲课强调理解与记忆并重。'],
  ['陆清如', '金牌讲师', [12, SELF_STUDY], '教育学硕士，主讲综合素质与教育知识，善用口诀帮助零基础学员快速入门。'],
  ['秦牧野', '人气讲师', [12, 13, 15], '十年职业资格培训经验，注重真题与考点对应，答疑耐心。'],
  ['温如初', '金牌讲师', [13, SELF_STUDY], '临床与教学经历兼备，主讲医药卫生类课程，用病例串起知识点。'],
  ['江晚晴', '', [13, 14], '药学背景，讲解条理分明，课后配套思维导图深受学员喜爱。'],
  ['程以宁', '金牌讲师', [14, SELF_STUDY], '曾在事务所工作多年，主讲会计实务与财务管理，擅长用生活例子讲清分录。'],
  ['白景行', '金牌讲师', [15, 16, PUBLIC_COURSE], '岗位培训讲师，熟悉取证流程，重点讲考什么、怎么考。'],
  ['乔南星', '人气讲师', [15, 16], '现场管理出身，课程短小实用，适合边工作边学习的学员。'],
  ['罗静川', '', [15], '长期负责施工现场资料与安全培训，讲解贴近实际。'],
  ['方慕云', '', [16, PUBLIC_COURSE], '健康与养老服务方向讲师，重视操作规范，示范清楚。'],
  ['闻溪', '', [15], ''],
]

export const teachers: Teacher[] = rows.map(([teacherName, tag, categories, teacherDesc], index) => ({
  teacherId: 301 + index, teacherName, teacherDesc, tag, categories,
  teacherIcon: teacherDesc && `/static/images/teachers/${index + 1}.svg`,
}))
