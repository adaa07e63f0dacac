/*
 * Describes forms as data: `field` expands a short call into the nested layout of a `FormField`,
 * and the forms are lists of such calls. `studyForms` is looked up by the id of a course or
 * package, while `materials` is a plain list whose entries may carry an earlier submission in
 * `former`. Those earlier values refer back to the fields by name, and to choices by number, so
 * fields and values have to be changed together. The fields and the tree that are declared once
 * are the same objects in every form that lists them.
 */
import type { FormField } from '../../src/services/school/forms'
import type { Choice } from '../../src/utils/form-field'

/** The forms that the school's office has designed, as its designer writes them. */

export interface Form {
  /**
   * Those of `studyForms` start at 301 and those of `materials` at 401, so that no id occurs
   * twice.
   */
  id: number
  name: string
  /**
   * Names have to differ within one form, because `values` is keyed by them.
   */
  fields: FormField[]
}

/**
 * Everything here may be left out: an upload needs no more than its icon, name and label.
 */
interface Own {
  /**
   * Left out, the field is required, as `field` stores the opposite.
   */
  optional?: true
  placeholder?: string
  maxlength?: number
  /**
   * Numbered from 1 by place, so a new choice belongs at the end: the `degree: 2` handed in below
   * means 大专 only while that stands second.
   */
  choices?: string[]
  tree?: Choice[]
  /** What a text has to fit, between two slashes. */
  pattern?: string
  /**
   * Takes effect only together with `pattern`; without one, `regList` stays empty and this is
   * dropped.
   */
  message?: string
}

function field(tagIcon: string, name: string, label: string, own: Own = {}): FormField {
  const { optional, placeholder, maxlength, choices, tree, pattern, message } = own
  return {
    __vModel__: name,
    __config__: { tagIcon, label, required: !optional, regList: pattern ? [{ pattern, message }] : [] },
    ...(choices && { __slot__: { options: choices.map((choice, place) => ({ label: choice, value: place + 1 })) } }),
    options: tree, placeholder, maxlength,
  }
}

/** A choice and what it leads to. */
const branch = (value: number, label: string, ...names: string[]): Choice => ({
  label, value, children: names.map((name, place) => ({ label: name, value: value * 10 + place + 1 })),
})

/**
 * The children's values come from their parent's: 建筑施工 is 1, so its three are 11, 12 and 13. An
 * eleventh child there would get 21, which 生产 already has. 其他行业 has no children, so a choice can
 * end on the first level.
 */
const trades = [
  branch(1, '建筑施工', '房屋建筑', '市政公用', '机电安装'),
  branch(2, '危险化学品', '生产', '储存运输'),
  branch(3, '矿山', '煤矿', '金属非金属矿山'),
  { label: '其他行业', value: 4 },
]

const company = field('input', 'company', '工作单位', { placeholder: '请输入工作单位', maxlength: 50 })
/**
 * The doubled backslashes leave single ones in the string. 17 digits and a last digit or X make
 * the 18 characters that `maxlength` allows; the check digit isn't verified.
 */
const idNumber = field('input', 'idNumber', '身份证号', {
  placeholder: '请输入身份证号', maxlength: 18, pattern: '/^\\d{17}[\\dXx]$/', message: '请输入正确的身份证号',
})
const remark = field('textarea', 'remark', '补充说明', { optional: true, maxlength: 200 })

/** What learners tell the school before they study a course or a package, by its id. */
export const studyForms: Record<number, Form> = {
  110403: {
    id: 301,
    name: '学习条件',
    fields: [
      company,
      field('select', 'years', '从业年限', { placeholder: '请选择从业年限', choices: ['不到1年', '1至5年', '5年以上'] }),
      field('textarea', 'goal', '学习目标', { optional: true, placeholder: '说说你的学习目标', maxlength: 200 }),
    ],
  },
  110304: {
    id: 302,
    name: '班级分组登记',
    fields: [
      company,
      field('radio', 'base', '学习基础', { choices: ['零基础', '学过一部分', '考过一次'] }),
      field('checkbox', 'days', '哪几天有空听直播', { choices: ['周一至周四', '周五', '周末'] }),
      field('cascader', 'trade', '所在行业', { placeholder: '请选择所在行业', tree: trades }),
      field('time', 'call', '老师几点回访方便', { placeholder: '请选择时间' }),
      field('date', 'exam', '计划参加考试的日期', { placeholder: '请选择日期' }),
      remark,
    ],
  },
  110316: {
    id: 303,
    name: '直播班登记',
    fields: [
      field('time-range', 'hours', '每天的学习时间'),
      field('date-range', 'away', '不能上课的日期', { optional: true }),
      field('selfUpload', 'photo', '工作证照片'),
      field('uploadPicture', 'proof', '单位证明', { optional: true }),
    ],
  },
}

/** A material that was handed in before the school started. */
interface Former {
  /** As the service tells it: 0 it waits for the office, 1 granted, 2 refused, 3 a draft. */
  status: number
  /**
   * HTML. A refusal may come without it, as with 报名照片.
   */
  reject?: string
  /**
   * By field name, in the shape that the kind of field has: a number for a select, a list of
   * pictures for `selfUpload`, a single path for `uploadPicture`, otherwise text.
   */
  values: Record<string, unknown>
}

const photo = '/static/images/sign.svg'

/** What each contract asks for, and what has become of it with somebody who had begun before. */
export const materials: (Form & { former?: Former })[] = [
  {
    id: 401,
    name: '学员基本信息',
    fields: [
      field('input', 'name', '姓名', { placeholder: '请输入姓名', maxlength: 20 }),
      idNumber,
      field('cascader', 'trade', '所在行业', { placeholder: '请选择所在行业', tree: trades }),
      field('checkbox', 'papers', '已有的证书', { optional: true, choices: ['毕业证', '职称证', '执业资格证'] }),
      field('time-range', 'hours', '方便联系的时间'),
      field('date-range', 'job', '最近一份工作的起止日期'),
      field('selfUpload', 'idCard', '身份证照片'),
      remark,
    ],
  },
  {
    id: 402,
    name: '学历证明',
    fields: [field('select', 'degree', '最高学历', { placeholder: '请选择最高学历', choices: ['中专', '大专', '本科及以上'] }), field('selfUpload', 'diploma', '毕业证照片')],
    former: { status: 0, values: { degree: 2, diploma: [photo] } },
  },
  {
    id: 403,
    name: '工作证明',
    fields: [company, field('uploadPicture', 'proof', '盖章的工作证明')],
    former: { status: 1, values: { company: '中建五局', proof: '/static/documents/outline.pdf' } },
  },
  {
    id: 404,
    name: '从业年限说明',
    fields: [company, field('textarea', 'history', '从业经历', { maxlength: 500 })],
    former: { status: 2, reject: '<p>请写明每份工作的<b>起止年月</b>。</p>', values: { company: '中建五局', history: '一直做安全管理。' } },
  },
  {
    id: 405,
    name: '报名照片',
    fields: [field('selfUpload', 'photo', '白底证件照')],
    former: { status: 2, values: { photo: [photo] } },
  },
  {
    id: 406,
    name: '邮寄信息',
    fields: [field('textarea', 'address', '教材邮寄地址', { maxlength: 100 }), remark],
    former: { status: 3, values: { address: '长沙市岳麓区阜埠河路21号', remark: '' } },
  },
]
