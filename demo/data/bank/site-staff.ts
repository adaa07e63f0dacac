/*
 * Builds arrays of chapters that end in points with questions, partly from questions written here
 * and partly from branches that other question files export. Everything is put together once, when
 * the module loads, and a borrowed branch is the same object as in its source, so changing it
 * there changes it here too. Right answers are letters that count through the options, 'B' being
 * the second, so whoever reorders options has to change the letter with them.
 */
import { buildingPractice } from './building-practice'
import { projectManagement } from './project-management'
import { accidents, emergency, hazards, safetyDuties, safetyTraining, scaffolds, siteSafety, workersRights } from './safety'
import { blanks, chapter, judgement, multiple, point, shared, single } from './write'

/** 施工员, 安全员 and 资料员. All have the same questions about what everybody on a site has to know. */

export const siteBasics = [
  chapter(
    '第一章 识图与力学',
    chapter(
      '工程识图与力学基础',
      point(
        '工程识图',
        single('在比例为1∶100的平面图上，量得某墙长30 mm。该墙的实际长度为（　）m。', ['0.3', '3', '30', '300'], 'B', '30×100＝3 000（mm），即3 m。'),
        judgement('施工图中的标高以米为单位。', true, '除标高和总平面图以米为单位外，其他尺寸一般以毫米为单位。'),
      ),
      point('建筑力学', multiple('力的三要素是（　）。', ['大小', '方向', '作用点', '时间'], 'ABC', '三要素中任何一个改变，力的作用效果都会改变。')),
    ),
  ),
  chapter('第二章 施工技术', ...buildingPractice[0]!.points),
]

/**
 * The first point is borrowed from projectManagement by position: first chapter, first branch,
 * second point. Putting something before it over there would silently bring another point in here,
 * as the ! only quiets the compiler. Depth may differ between chapters: the first has a chapter in
 * between, the second holds its points directly.
 */
export const foremanSkills = [
  chapter(
    '第一章 施工组织与测量',
    chapter(
      '施工准备',
      projectManagement[0]!.points[0]!.points[1]!,
      point(
        '技术交底与测量',
        judgement('施工技术交底应当采用书面形式，并由交底人和被交底人签字。', true, '只有口头交底，事后无法证明作业人员是否清楚要求。'),
        single('水准测量中，后视读数为1.500 m，前视读数为1.200 m。两点的高差为（　）m。', ['－0.300', '＋0.300', '＋2.700', '－2.700'], 'B', '高差＝后视读数－前视读数＝＋0.300（m），前视点较高。'),
        single('某工程分4个施工段，有3个施工过程，流水节拍都是2天，依次连续施工。流水工期为（　）天。', ['8', '12', '14', '24'], 'B', '（4＋3－1）×2＝12（天）。'),
      ),
    ),
  ),
  chapter(
    '第二章 质量与进度',
    point(
      '质量检查',
      single('混凝土标准养护试件的龄期一般为（　）天。', ['3', '7', '14', '28'], 'D', '标准养护的温度为20±2℃，相对湿度在95%以上。'),
      single('钢筋牌号HRB400中，“400”表示（　）。', ['直径400 mm', '屈服强度标准值400 MPa', '长度400 m', '抗拉强度400 N'], 'B', 'HRB表示热轧带肋钢筋。'),
      judgement('隐蔽工程经验收合格后，才能进行下一道工序。', true, '隐蔽以前应当通知监理单位验收，并形成验收记录。'),
      single('检验批合格的条件之一，是主控项目的质量（　）。', ['抽样检验均应合格', '合格率达到80%', '合格率达到90%', '由施工员决定'], 'A', '主控项目对安全、节能和使用功能起决定性作用，不允许有不合格的检验结果。'),
    ),
    point(
      '进度与记录',
      single('能够直观表示各项工作起止时间的进度计划是（　）。', ['横道图', '排列图', '因果图', '直方图'], 'A', '横道图简单易懂，但不能反映工作之间的逻辑关系和关键工作。'),
      multiple('施工日志应当记录的内容有（　）。', ['当日的天气', '施工部位和进展', '质量和安全情况', '工人的家庭收入'], 'ABC', '施工日志应当每天如实填写，不得事后补编。'),
      blanks('双代号网络计划中，总持续时间最长的线路称为____线路。', [['关键']], '关键线路上的工作延误多久，总工期就延误多久。'),
    ),
  ),
]

/**
 * Holds no questions of its own. The imported branches go in whole, so their wording and answers
 * are changed in the safety file.
 */
export const safetyOfficersKnowledge = [
  chapter('第一章 安全生产法律法规', chapter('责任与权利', safetyDuties, workersRights)),
  chapter('第二章 施工现场安全', siteSafety, scaffolds),
]

/**
 * Takes the four safety branches that safetyOfficersKnowledge leaves out, so that neither tree
 * repeats a branch of the other.
 */
export const safetyOfficersSkills = [
  chapter('第一章 隐患与培训', chapter('日常管理', hazards, safetyTraining)),
  chapter('第二章 应急与事故处理', emergency, accidents),
]

/**
 * The call to shared returns an array of three questions, each with the same four options, and has
 * to be spread because point takes its questions as separate arguments. No answer there is D,
 * which stays in the list as a wrong choice. A judgement given false, like the one about pencils,
 * gets 'B' as its right answer.
 */
export const recordKeeping = [
  chapter(
    '第一章 工程资料的形成',
    chapter(
      '分类与填写',
      point(
        '资料的分类',
        ...shared(['A类 工程准备阶段文件', 'B类 监理资料', 'C类 施工资料', 'D类 竣工图'], [
          ['施工许可证属于（　）。', 'A', '立项、用地、勘察设计、招标投标和开工审批的文件都属于工程准备阶段文件。'],
          ['监理规划属于（　）。', 'B', '监理月报、监理通知单等也属于监理资料。'],
          ['施工日志属于（　）。', 'C', '施工资料包括施工管理、技术、进度、物资、记录、试验和验收资料等。'],
        ]),
      ),
      point(
        '填写与收集',
        judgement('工程资料可以用铅笔填写，以便修改。', false, '应当使用碳素墨水等耐久性强的书写材料，不得随意涂改。'),
        multiple('工程资料应当做到（　）。', ['真实', '完整', '有效', '与工程进度同步', '竣工后统一补编'], 'ABCD', '资料应当随工程进度同步收集、整理，事后补编容易失真。'),
        single('钢筋进场时，资料员首先应当收集（　）。', ['产品质量证明文件', '工人考勤表', '竣工图', '保修书'], 'A', '核对质量证明文件后，还要按规定抽样复验，合格后才能使用。'),
      ),
    ),
  ),
  chapter(
    '第二章 组卷与移交',
    point(
      '工程档案',
      judgement('归档的纸质工程文件应当为原件。', true, '内容应当与工程实际相符，签字、盖章手续完备。'),
      single('文字材料卷的厚度不宜超过（　）mm。', ['10', '20', '40', '60'], 'B', '图纸卷的厚度不宜超过50 mm。'),
      single('保管期限为“长期”的工程档案，应当保存到（　）。', ['工程竣工后1年', '工程竣工后5年', '该工程使用寿命终止', '永远'], 'C', '保管期限分为永久、长期和短期三种，短期为10年以下。'),
      single('列入城建档案管理机构接收范围的工程，建设单位应当在竣工验收后（　）内移交工程档案。', ['1个月', '3个月', '6个月', '1年'], 'B', '停建、缓建工程的档案，暂由建设单位保管。'),
      blanks('加盖在竣工图上、由编制人和审核人等签字的印章，称为____章。', [['竣工图']], '利用施工图改绘竣工图时，应当标明变更修改的依据。'),
    ),
  ),
]
