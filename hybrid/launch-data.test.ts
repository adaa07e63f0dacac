/*
 * Runs query strings through launchData() and compares the exact JSON text, so member order,
 * missing values and broken percent escapes are pinned.
 */
import { expect, it } from 'vitest'
import { launchData } from './launch-data'

it.each([
  ['orgDeptId=200&iswx=1', '{"orgDeptId":"200","iswx":"1"}'],
  ['iswx&2=b&1=a&iswx=1', '{"iswx":"1","2":"b","1":"a"}'],
  ['a=&b&c=x=y', '{"a":null,"b":null,"c":"x"}'],
  ['name=%E6%9E%97%26%22', '{"name":"林%26\\""}'],
  ['bad=100%&good=%E6%9E%97', '{"bad":"100%","good":"林"}'],
  ['', ''],
])('writes %s for the app', (query, text) => expect(launchData(query)).toBe(text))
