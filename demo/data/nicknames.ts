/** Of learners who are only names in a ranking. */

const first = ['早起的', '认真的', '爱做题的', '不熬夜的', '地铁上的', '一次过的', '午休刷题的', '稳稳的', '准备上岸的', '努力的', '再来一遍的']
const second = ['小鱼', '青柠', '阿树', '豆包', '北北', '团子', '麦子', '小满', '橘子', '老周', '星河', '木木', '阿宁']

/** Two lengths without a common divisor give each place a name of its own. */
export const nameAt = (place: number): string => first[place % first.length]! + second[place % second.length]!
