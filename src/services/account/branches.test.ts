/*
 * Checks `useBranches` with a `find` of its own: when a choice is demanded, how long it lasts, and
 * which answers count.
 */
import { expect, test, vi } from 'vitest'
import { useBranches, type AccountSchool } from './branches'

const [east, north]: AccountSchool[] = [{ deptId: 901, schoolName: '城东分校' }, { deptId: 902, schoolName: '江北分校' }]

test('who belongs to two branches has to choose one, and keeps it; another account has a choice of its own', async () => {
  const known: Record<string, AccountSchool[]> = { luxing: [east!, north!], yezhi: [north!], nobody: [] }
  const find = vi.fn(async (account: string) => known[account])
  const branches = useBranches(find)
  // Blanks are dropped, so this is the same account as `luxing` below, and `find` isn't called
  // again.
  expect(await branches.branchFault('lu xing')).toBe('请选择分校')
  branches.value.value = 902
  expect([await branches.branchFault('luxing'), branches.branch()]).toEqual(['', 902])
  expect(find).toHaveBeenCalledTimes(1)
  // 902 is the only school here, so nothing has to be chosen. `nobody` has none, which resets the
  // value to 0, and `luxing` must choose anew.
  expect([await branches.branchFault('yezhi'), branches.branch()]).toEqual(['', 902])
  expect([await branches.branchFault('nobody'), branches.branch()]).toEqual(['', undefined])
  expect(await branches.branchFault('luxing')).toBe('请选择分校')
})

test('schools that couldn’t be told are asked for again, and late ones of another account don’t count', async () => {
  const answers: ((schools: AccountSchool[] | Promise<never>) => void)[] = []
  const branches = useBranches(() => new Promise((answer) => answers.push(answer)))
  // Both ask at once: `answers[0]` belongs to `former`, `answers[1]` to `luxing`.
  const [former, first] = [branches.lookUp('former'), branches.branchFault('luxing')]
  answers[1]!(Promise.reject('网络异常'))
  answers[0]!([east!, north!])
  await former
  // A failed lookup doesn't hold up the login, but the account is forgotten, so the next try asks
  // again.
  expect([await first, branches.isShowSelect.value]).toEqual(['', false])
  const again = branches.branchFault('luxing')
  answers[2]!([east!, north!])
  expect(await again).toBe('请选择分校')
})
