/*
 * Supplies the calculations of one subject as pairs of a topic and a function from a turn number
 * to a finished question. Remainders keep rates and years within a small range while the sums grow
 * with the turn. A figure that is changed has to fit the question, the answer and the explanation
 * alike.
 */
import { amounts, blanks, judgement, plain, type Drill } from './write'

/** Calculations of 建设工程经济. */

export const constructionDrills: Drill[] = [
  ['利息的计算', (turn) => {
    const [loan, years, rate] = [200 + 50 * turn, 2 + (turn % 4), 4 + (turn % 5)]
    const whole = loan * (1 + (years * rate) / 100)
    // At turn 0, 200×1.08＝216; the wrong amounts are compound interest (216.32), a single year
    // (208) and the interest without the loan (16).
    return amounts(
      `某企业借款${loan}万元，期限${years}年，年利率${rate}%，按单利计息，到期一次还本付息。到期应偿还（　）万元。`,
      whole, [loan * (1 + rate / 100) ** years, loan * (1 + rate / 100), (loan * years * rate) / 100], '',
      `单利只以本金计息：${loan}×（1＋${years}×${rate}%）＝${plain(whole)}（万元）。`,
    )
  }],
  ['利息的计算', (turn) => {
    const [saved, rate] = [120 + 20 * turn, 5]
    // `rate` only fills the texts: whoever changes it has to change 1.05 too.
    const whole = saved * 1.05 ** 2
    return blanks(
      `现在存入${saved}万元，年利率${rate}%，按年复利计息，第2年末的本利和为____万元。`, [plain(whole)],
      `F＝${saved}×（1＋${rate}%）<sup>2</sup>＝${plain(whole)}（万元）。`,
    )
  }],
  ['评价指标', (turn) => {
    const [yearly, years] = [80 + 10 * turn, 4 + (turn % 5)]
    return amounts(
      `某项目总投资${yearly * years}万元，建成后每年的净收益均为${yearly}万元。从投产年算起，静态投资回收期为（　）年。`,
      years, [years - 1, years + 1, years + 2], '', `静态投资回收期＝${yearly * years}÷${yearly}＝${years}（年）。`,
    )
  }],
  ['不确定性分析', (turn) => {
    const [share, output] = [100 + 20 * (turn % 10), 2 + turn]
    // Price less variable cost less tax is 3×share－(2×share－20)－20, which is `share` again, so the
    // fixed costs divided by it give back `output`: 200÷(300－180－20)＝2 at turn 0.
    const price = share * 3
    return amounts(
      `某产品单价${price}元，单位可变成本${share * 2 - 20}元，单位税金及附加20元，年固定成本${share * output}万元。以产量表示的盈亏平衡点为（　）万件。`,
      output, [output + 1, output * 2, output / 2], '', `盈亏平衡产量＝${share * output}÷（${price}－${share * 2 - 20}－20）＝${output}（万件）。`,
    )
  }],
  ['设备磨损与更新', (turn) => {
    const [bought, book, worth] = [20 + 2 * turn, 10 + turn, 6 + (turn % 4)]
    return amounts(
      `某设备原值${bought}万元，目前账面价值${book}万元，市场价值${worth}万元。进行设备更新分析时，其沉没成本为（　）万元。`,
      book - worth, [bought - worth, bought - book, worth], '', `沉没成本＝账面价值－当前市场价值＝${book}－${worth}＝${book - worth}（万元）。`,
    )
  }],
  ['成本与费用', (turn) => {
    const [price, shifts] = [100 + 10 * turn, [1000, 2000, 2500][turn % 3]!]
    // 9500 is the 10,000元 of one 万元 less 5% residual value: 100万元 over 1000 shifts make 950元 each
    // at turn 0.
    const perShift = (price * 9500) / shifts
    return amounts(
      `某施工机械原值${price}万元，预计净残值率5%，预计可工作${shifts}个台班。按工作量法计算，每台班折旧额为（　）元。`,
      perShift, [(price * 10_000) / shifts, (price * 9000) / shifts, (price * 500) / shifts], '', `${price * 10_000}×（1－5%）÷${shifts}＝${plain(perShift)}（元）。`,
    )
  }],
  ['利润与财务分析', (turn) => {
    const [debts, stock] = [100 + 10 * turn, 50 + 5 * turn]
    const isTrue = turn % 2 === 0
    // Twice the debts, with the stock at half of them, so the quick ratio is 1.5 on every turn.
    // Odd turns claim 2, which is the current ratio.
    const current = debts * 2
    return judgement(
      `某企业流动资产为${current}万元，其中存货${stock}万元，流动负债为${debts}万元。该企业的速动比率为${isTrue ? '1.5' : '2'}。`,
      isTrue, `速动比率＝（流动资产－存货）÷流动负债＝（${current}－${stock}）÷${debts}＝1.5。`,
    )
  }],
  ['建筑安装工程费用', (turn) => {
    const cost = 500 + 100 * turn
    return amounts(
      `某工程采用一般计税方法，不含可抵扣进项税额的税前工程造价为${cost}万元，增值税税率为9%。该工程的含税造价为（　）万元。`,
      cost * 1.09, [cost * 1.03, cost * 1.13, cost * 0.09], '', `${cost}×（1＋9%）＝${plain(cost * 1.09)}（万元）。`,
    )
  }],
  ['计量与支付', (turn) => {
    const [contract, paid, share] = [1000 + 100 * turn, 100 + 10 * turn, [50, 40, 62.5][turn % 3]!]
    // `paid` is a tenth of the contract, and dividing by these shares gives short decimals:
    // 1000－100÷50%＝800 at turn 0, 1200－120÷62.5%＝1008 at turn 2.
    const start = contract - (paid * 100) / share
    return blanks(
      `某工程合同价为${contract}万元，预付款为${paid}万元，主要材料和构件所占比重为${share}%。预付款的起扣点为____万元。`,
      [plain(start)], `T＝P－M÷N＝${contract}－${paid}÷${share}%＝${plain(start)}（万元）。`,
    )
  }],
  ['计量与支付', (turn) => {
    const [listed, price] = [1000 + 100 * (turn % 20), 100 + 20 * Math.floor(turn / 20)]
    // 1.2 times the listed quantity was done: 1.15 goes at the full price and the remaining 0.05
    // at 90% of it, 115,000＋4500＝119,500 at turn 0.
    const sum = listed * 1.15 * price + listed * 0.05 * price * 0.9
    return amounts(
      `某分项工程清单工程量为${listed} m³，实际完成${listed * 1.2} m³，综合单价为${price}元/m³。合同约定，增加超过15%时，超过部分的单价调整为原单价的90%。其结算价款为（　）元。`,
      sum, [listed * 1.2 * price, listed * 1.2 * price * 0.9, listed * price], '',
      `15%以内的部分按原单价，超过的${plain(listed * 0.05)} m³按90%计价：${plain(listed * 1.15)}×${price}＋${plain(listed * 0.05)}×${plain(price * 0.9)}＝${plain(sum)}（元）。`,
    )
  }],
]
