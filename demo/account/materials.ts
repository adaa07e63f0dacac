import { isDeepStrictEqual } from 'node:util'
import { materials, type Form } from '../data/forms'
import { dateTimeText } from '../dates'
import { escapeHtml, number, same, text } from '../fields'
import { valuesIn, type Values } from '../school/forms'
import { oneOf, Refusal, type Call } from '../topic'
import { contractsOf, type Contract } from './contracts'
import { members, rememberOfMember, type Member } from './members'

/** What contracts ask of those whom they bind. */

const ASKED = 0
export const GRANTED = 1
const REFUSED = 2
const DRAFT = 3

/** What a member has handed in, or saved for later. */
export interface Material {
  /** Whose contract asks for it. */
  courseId: number
  form: Form
  values: Values
  status: number
  reject?: string
  answeredAt?: string
}

export const handedIn = rememberOfMember('materials', ({ materials: courseId }) =>
  materials.flatMap(({ former, ...form }): Material[] => (courseId && former ? [{ courseId, form, ...former }] : [])),
)

export function neededContract(member: Member, contractId: unknown): Contract {
  const contract = contractsOf(member).find((own) => same(own.contractId, contractId))
  if (!contract) throw new Refusal(404, '合同不存在')
  return contract
}

const findMaterial = (member: Member, { courseId }: Contract, { id }: Form): Material | undefined =>
  handedIn(member).find((own) => own.courseId === courseId && own.form.id === id)

/** A form of a contract as the service answers it, filled in or not. */
export function materialRow(member: Member, contract: Contract, form: Form) {
  const saved = findMaterial(member, contract, form)
  return {
    content: JSON.stringify({ fields: form.fields }),
    formData: saved?.values ?? null,
    mid: saved ? `${contract.contractId}-${form.id}` : null,
    cid: contract.contractId,
    pid: contract.courseId,
    fid: form.id,
    pname: form.name,
    status: saved?.status ?? null,
    reject: saved?.reject ?? null,
  }
}

/** Takes a material; `status` tells a draft. What the office has, or has granted, stays as it is. */
export function saveMaterial(member: Member, { data }: Call): void {
  const contract = neededContract(member, data.dataId)
  const form = oneOf(materials, data.formId, '表单不存在')
  const values = valuesIn(form.fields, data.formJson)
  const status = number(data.status) === DRAFT ? DRAFT : ASKED
  const saved = findMaterial(member, contract, form)
  // Its answer was lost, and it comes again.
  if (saved?.status === status && isDeepStrictEqual(saved.values, values)) return
  if (saved?.status === ASKED || saved?.status === GRANTED) throw new Refusal(500, '资料已提交，不能修改')
  const material = { courseId: contract.courseId, form, values, status, reject: undefined, answeredAt: undefined }
  if (saved) Object.assign(saved, material)
  else handedIn(member).push(material)
}

/** Those that wait for the office. */
export const openMaterials = (call: Pick<Call, 'memory'>) =>
  [...members(call).values()].flatMap((member) =>
    handedIn(member)
      .filter(({ status }) => status === ASKED)
      .map((material) => ({ member, material })),
  )

export function reviewMaterial(material: Material, isGranted: boolean, reason: unknown): void {
  material.answeredAt = dateTimeText(new Date())
  Object.assign(material, isGranted ? { status: GRANTED } : { status: REFUSED, reject: escapeHtml(text(reason).trim()) })
}
