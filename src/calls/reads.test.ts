/*
 * Runs readAs() over a tree of records and over input that is no record. One map reads every
 * level, because it names itself as the kind of its own `children`.
 */
import { expect, test } from 'vitest'
import { readAs, type Reads } from './reads'

interface Node {
  id: string
  type: number
  phone?: string
  price?: string
  children: Node[]
  files?: string[]
}
const node: Reads<Node> = {
  type: 'number',
  phone: 'text',
  files: 'list',
  // `node` can't be used while its own literal is being built; a getter puts that off until
  // readAs() asks.
  get children() {
    return [node] as const
  },
}

test('codes are numbers and lists are lists at every depth; ids and amounts stay', () => {
  const sent = { id: '12', type: '2', phone: 13800000001, price: '0.10', children: [null, { id: '3', type: 4, children: null }] }
  const read = { id: '12', type: 2, phone: '13800000001', price: '0.10', files: [], children: [{ id: '3', type: 4, files: [], children: [] }] }
  expect(readAs<unknown>(sent, node)).toEqual(read)
  expect(readAs<unknown>([sent, null], node)).toEqual([read])
})

test.each([null, undefined, '接口异常', { type: null, children: 'none' }])('what is no such record breaks nothing: %j', (sent) => {
  expect(() => readAs<unknown>(sent, node)).not.toThrow()
})
