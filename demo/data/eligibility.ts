/** Who may register for an exam. */

export interface AnswerPlan {
  /**
   * Doubles as the only mark of an answer, since there is no id beside it, so two answers of one
   * condition need different names.
   */
  name: string
  /** Whoever answers so may not. */
  fails?: true
  /** So many years of work are needed with it. */
  needs?: number
  /** So many are told by it. */
  years?: number
}

/**
 * An exam sets the `needs` of one answer against the `years` of another. In 1101, 大专 needs 4,
 * which 满4年 (`years` 4) meets and 满3年 (`years` 3) doesn't. 1401 has neither, so there only `fails`
 * counts.
 */
export interface ExamConditions {
  conditions: { name: string; answers: AnswerPlan[] }[]
  /** What whoever may not is told. */
  statement: string
  /** HTML. */
  notes: string
}

/**
 * Splits at single spaces, so a name can't hold one, and a list broken over several strings has to
 * keep the space before each closing quote, or two names melt into one. Each name gets an object
 * of its own with the same `rest`: `answers('法学 英语', { fails: true })` gives two failing answers.
 */
const answers = (names: string, rest: Omit<AnswerPlan, 'name'> = {}): AnswerPlan[] => names.split(' ').map((name) => ({ name, ...rest }))

/** By major. */
export const examConditions: Record<number, ExamConditions> = {
  1101: {
    conditions: [
      {
        name: '最高学历',
        answers: [
          { name: '中专及以下', fails: true }, { name: '大专', needs: 4 }, { name: '本科', needs: 3 },
          { name: '第二学士学位或研究生班', needs: 2 }, { name: '硕士', needs: 2 }, { name: '博士', needs: 1 },
        ],
      },
      {
        name: '所学专业',
        answers: [
          ...answers(
            '土木工程 工程管理 工程造价 建筑学 给排水科学与工程 建筑环境与能源应用工程 道路桥梁与渡河工程 测绘工程 电气工程及其自动化 机械工程 ' +
              '水利水电工程 港口航道与海岸工程 采矿工程 矿物加工工程 化学工程与工艺 环境工程 安全工程 交通工程 通信工程 自动化 ' +
              '能源与动力工程 城乡规划 风景园林 消防工程 勘查技术与工程 石油工程 冶金工程 无机非金属材料工程（建筑材料方向）',
          ),
          ...answers('汉语言文学 护理学 法学 英语 学前教育 市场营销 音乐表演', { fails: true }),
        ],
      },
      {
        name: '从事建设工程项目施工管理工作年限',
        answers: ['不满1年', '满1年', '满2年', '满3年', '满4年', '满5年及以上'].map((name, years) => ({ name, years })),
      },
    ],
    statement: '您目前还不满足上面标出的条件。学历和工作年限可以继续积累，专业是否相近以当地考试机构的审核为准。',
    notes:
      '<p>1. 工作年限算到报考当年的12月31日。</p><p>2. 报名时需上传学历证书和工作年限承诺书，请提前准备。</p>' +
      '<p>3. 考后可能抽查资格，信息不实的，成绩无效。</p>',
  },
  1401: {
    conditions: [
      { name: '最高学历', answers: [{ name: '初中及以下', fails: true }, ...answers('高中 中专 大专 本科及以上')] },
      { name: '会计从业记录', answers: [...answers('没有违规记录 还没有从事会计工作'), { name: '五年内有违规记录', fails: true }] },
    ],
    statement: '您目前还不满足上面标出的条件，满足后就可以报名。',
    notes: '<p>报名前要先完成会计人员信息采集，审核一般需要几个工作日。</p>',
  },
}
