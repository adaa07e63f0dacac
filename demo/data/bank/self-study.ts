import { accountingPractice } from './accounting-practice'
import { accountingSystems, auditing, costAccounting, statementAnalysis } from './accounting-theory'
import { buildingMaterials, mechanics } from './building-basics'
import { buildingPractice } from './building-practice'
import { databases, dataStructures, networks, operatingSystems } from './computing'
import { constructionEconomics } from './construction-economics'
import { costPricing } from './cost'
import { corporateStrategy, organisationalBehaviour, qualityManagement } from './economics'
import { accountingStandards } from './finance'
import { civilService, officialDocuments, politicalScience, politicalSystem, publicAdministration, publicPolicy, socialResearch } from './government'
import { administrativeLaw, constitution, contractLaw, criminalLaw, internationalLaw, propertyLaw } from './law'
import { classicalChinese, earlyLiterature, foreignLiterature, lateLiterature, linguistics } from './literature'
import { management } from './management'
import { basicMedicine, communityNursing, nursingBasics, nursingIntroduction, nursingPractice } from './medicine'
import { pay, performance, recruiting, relationsTheory } from './people'
import { clinicalPharmacology } from './pharmacy'
import { comparedPreschools, preschoolCurriculum, preschoolPsychology, preschoolResearch } from './preschool'
import { projectManagement } from './project-management'
import { directTaxes, turnoverTaxes } from './tax'
import { chapter, type PointPlan } from './write'

/** The subjects of the self-study exam are the same in all provinces: they go by their names. */
export const selfStudy: Record<string, PointPlan[]> = {
  古代汉语: classicalChinese,
  外国文学史: foreignLiterature,
  '中国古代文学史（一）': earlyLiterature,
  '中国古代文学史（二）': lateLiterature,
  语言学概论: linguistics,
  宪法学: [chapter('第一章 宪法与国家机关', constitution), politicalSystem[1]!],
  民法学: [chapter('第一章 物权', propertyLaw), chapter('第二章 合同', contractLaw)],
  刑法学: [chapter('第一章 犯罪与刑事责任', criminalLaw)],
  行政法与行政诉讼法: [chapter('第一章 行政行为与救济', administrativeLaw)],
  国际法: internationalLaw,
  学前比较教育: comparedPreschools,
  幼儿园课程: preschoolCurriculum,
  学前教育心理学: preschoolPsychology,
  学前教育研究方法: preschoolResearch,
  行政管理学: publicAdministration,
  行政管理学基础: publicAdministration,
  公务员制度: civilService,
  当代中国政治制度: politicalSystem,
  社会研究方法: socialResearch,
  公共政策学: publicPolicy,
  政治学概论: politicalScience,
  公文写作与处理: officialDocuments,
  管理学原理: management,
  企业经营战略: corporateStrategy,
  组织行为学: organisationalBehaviour,
  质量管理: qualityManagement,
  高级财务会计: accountingStandards,
  审计学: auditing,
  会计制度设计: accountingSystems,
  财务报表分析: statementAnalysis,
  基础会计学: accountingPractice,
  中级财务会计: accountingStandards,
  成本会计: costAccounting,
  税法: [...turnoverTaxes, chapter('第三章 所得税', ...directTaxes[0]!.points), chapter('第四章 财产与行为税', ...directTaxes[1]!.points)],
  绩效管理: [chapter('第一章 培训评估与绩效考核', performance)],
  薪酬管理: [chapter('第一章 工资与岗位评价', pay)],
  劳动关系学: relationsTheory,
  招聘与甄选: [chapter('第一章 规划与选拔', recruiting)],
  数据结构: dataStructures,
  操作系统: operatingSystems,
  计算机网络原理: networks,
  数据库系统原理: databases,
  工程项目管理: projectManagement,
  工程造价与管理: costPricing,
  建筑施工技术: [buildingPractice[0]!],
  建筑施工: [buildingPractice[0]!],
  工程经济学: constructionEconomics,
  工程力学: mechanics,
  建筑材料: buildingMaterials,
  护理学导论: nursingIntroduction,
  护理学基础: nursingBasics,
  内科护理学: [nursingPractice[0]!],
  外科护理学: [chapter('第一章 外科护理', nursingPractice[1]!.points[0]!)],
  社区护理学: communityNursing,
  生理学: [basicMedicine[0]!],
  药理学: clinicalPharmacology,
}
