/** The professional exams, by category. */

export interface Subject {
  subjectId: number
  subjectName: string
  abbrName: string
}

export interface Major {
  majorId: number
  majorName: string
  subjects: Subject[]
  /** Picture on the cover of its packages: a file of `covers`. */
  cover: string
  /** Day of the yearly exam. */
  examDay: string
  /** Price of a whole package in yuan. */
  price: number
  /** What kind of courses prepare for it. */
  kind: 'exam' | 'job' | 'self-study' | 'public' | 'announced'
  /** Only a self-study specialty has these two; `specialtyId` stands for it in the school's major tree. */
  specialtyId?: number
  ancestors?: string
}

export interface Category {
  value: number
  code: string
  label: string
  majors: Major[]
}

/** Full name, and the short one when the full one is too long for a tab. */
type SubjectNames = string | [string, string]

/** A subject's id is its major's id with one more digit. */
export const subjectIdAt = (majorId: number, place: number): number => majorId * 10 + place + 1
export const majorIdOf = (subjectId: number): number => Math.floor(subjectId / 10)

export const subjectsOf = (majorId: number, names: SubjectNames[]): Subject[] =>
  names.map((name, index) => {
    const [subjectName, abbrName] = typeof name === 'string' ? [name, ''] : name
    return { subjectId: subjectIdAt(majorId, index), subjectName, abbrName }
  })

const major = (
  kind: Major['kind'], majorId: number, majorName: string, cover: string, examDay: string, price: number, subjects: SubjectNames[],
): Major => ({ kind, majorId, majorName, cover, examDay, price, subjects: subjectsOf(majorId, subjects) })

export const categories: Category[] = [
  {
    value: 11, code: 'jzgc', label: '建筑工程',
    majors: [
      major('exam', 1101, '一级建造师', 'construction', '09-06', 3680, [
        ['建设工程经济', '工程经济'], ['建设工程项目管理', '项目管理'], ['建设工程法规及相关知识', '工程法规'], ['建筑工程管理与实务', '建筑实务'],
      ]),
      major('exam', 1102, '二级建造师', 'engineer', '06-07', 2280, [
        ['建设工程施工管理', '施工管理'], ['建设工程法规及相关知识', '工程法规'], ['建筑工程管理与实务', '建筑实务'],
      ]),
      major('exam', 1103, '注册安全工程师', 'safety', '10-25', 2980, [
        ['安全生产法律法规', '法律法规'], ['安全生产管理', '安全管理'], ['安全生产技术基础', '技术基础'], ['建筑施工安全生产专业实务', '建筑安全'],
      ]),
      major('exam', 1104, '一级造价工程师', 'cost', '10-18', 3280, [
        ['建设工程造价管理', '造价管理'], ['建设工程计价', '工程计价'], ['建设工程技术与计量', '技术计量'], ['建设工程造价案例分析', '案例分析'],
      ]),
      major('exam', 1105, '监理工程师', 'engineer', '05-10', 2680, [
        ['建设工程监理基本理论和相关法规', '理论法规'], ['建设工程合同管理', '合同管理'], ['建设工程目标控制', '目标控制'], ['建设工程监理案例分析', '监理案例'],
      ]),
    ],
  },
  {
    value: 12, code: 'zyzg', label: '职业资格',
    majors: [
      major('exam', 1201, '教师资格证', 'teaching', '03-08', 1280, ['综合素质', ['教育知识与能力', '教育知识'], ['学科知识与教学能力', '学科知识']]),
      major('exam', 1202, '人力资源管理师', 'hr', '11-15', 1980, ['理论知识', '专业能力']),
      major('exam', 1203, '社会工作者', 'lecture', '06-14', 980, [
        ['社会工作综合能力', '综合能力'], ['社会工作实务', '工作实务'], ['社会工作法规与政策', '法规政策'],
      ]),
      major('exam', 1204, '法律职业资格', 'law', '09-13', 4680, ['客观题卷一', '客观题卷二', '主观题']),
      major('announced', 1205, '出版专业资格', 'teaching', '08-02', 1580, [['出版专业基础知识', '基础知识'], ['出版专业理论与实务', '理论实务']]),
    ],
  },
  {
    value: 13, code: 'yyws', label: '医药卫生',
    majors: [
      major('exam', 1301, '执业药师', 'pharmacy', '10-18', 2980, [
        ['药学专业知识（一）', '药一'], ['药学专业知识（二）', '药二'], ['药事管理与法规', '药事法规'], ['药学综合知识与技能', '药学综合'],
      ]),
      major('exam', 1302, '护士执业资格', 'nursing', '04-12', 1180, ['专业实务', '实践能力']),
      major('exam', 1303, '临床执业医师', 'medicine', '08-23', 3980, [['基础医学综合', '基础医学'], ['临床医学综合', '临床医学'], '实践技能']),
    ],
  },
  {
    value: 14, code: 'ckjj', label: '财会经济',
    majors: [
      major('exam', 1401, '初级会计', 'accounting', '05-17', 980, [['初级会计实务', '会计实务'], '经济法基础']),
      major('exam', 1402, '中级会计', 'accounting', '09-06', 2380, [['中级会计实务', '会计实务'], '财务管理', '经济法']),
      major('exam', 1403, '税务师', 'tax', '11-15', 2680, ['税法（一）', '税法（二）', '涉税服务实务', ['涉税服务相关法律', '涉税法律'], '财务与会计']),
      major('exam', 1404, '经济师', 'tax', '11-08', 1680, [['经济基础知识', '经济基础'], ['专业知识与实务', '专业实务']]),
      // The app knows this exam by its id, and one more: chapters of past exams come with them.
      major('exam', 2, '会计上岗考核', 'accounting', '12-06', 680, ['会计基础', ['财经法规与会计职业道德', '财经法规']]),
    ],
  },
  {
    value: 15, code: 'bdy', label: '八大员&三类人员',
    majors: [
      major('job', 1501, '施工员', 'construction', '06-21', 780, ['通用与基础知识', '岗位知识与专业技能']),
      major('job', 1502, '安全员', 'safety', '07-19', 880, ['安全生产知识', '管理能力']),
      major('job', 1503, '资料员', 'cost', '06-21', 680, ['通用与基础知识', '岗位知识与专业技能']),
    ],
  },
  {
    value: 16, code: 'xzy', label: '新职业',
    majors: [
      major('job', 1601, '健康管理师', 'medicine', '08-16', 1380, ['理论知识', '专业技能']),
      major('job', 1602, '养老护理员', 'nursing', '05-24', 880, ['理论知识', '操作技能']),
      major('job', 1603, '劳动关系协调员', 'hr', '11-22', 980, ['理论知识', '操作技能']),
    ],
  },
]
