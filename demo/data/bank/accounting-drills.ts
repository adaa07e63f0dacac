/*
 * Makes exam calculations whose figures follow from a turn number alone, so the same turn gives
 * the same figures again. Each entry pairs a topic with a function that picks the figures,
 * computes the answer and hands both to `amounts`, `blanks` or `judgement`, with an explanation
 * worked in the same numbers. Several entries start from the answer or a part of it and derive the
 * given figures from that, which keeps the results short.
 */
import { amounts, blanks, judgement, plain, type Drill } from './write'

/** Calculations of 初级会计实务. */

/** In 万元. */
const TAX = 0.13

export const accountingDrills: Drill[] = [
  ['应收款项', (turn) => {
    const price = 10 + turn
    const freight = 1 + (turn % 4)
    const total = price * (1 + TAX) + freight
    return amounts(
      `甲公司为增值税一般纳税人，赊销一批商品，价款为${price}万元，适用的增值税税率为13%，另为客户代垫运费${freight}万元。甲公司应确认的应收账款为（　）万元。`,
      total, [price, price + freight, price * (1 + TAX)], '',
      `应收账款包括价款、增值税和代垫的运费：${price}＋${price}×13%＋${freight}＝${plain(total)}（万元）。`,
    )
  }],
  ['应收款项', (turn) => {
    const [before, lost] = [20 + turn, 3 + (turn % 7)]
    // Five more than the opening balance, so the charge is 5 plus the write-off whatever `before`
    // is: at turn 0, 25－(20－3)＝8.
    const after = before + 5
    return amounts(
      `某企业年初“坏账准备”科目贷方余额为${before}万元，当年转销坏账${lost}万元，年末应收账款的预期信用损失为${after}万元。当年年末应计提的坏账准备为（　）万元。`,
      5 + lost, [5, lost, after], '', `计提前的余额＝${before}－${lost}＝${before - lost}（万元），应计提${after}－${before - lost}＝${5 + lost}（万元）。`,
    )
  }],
  ['存货', (turn) => {
    const [price, freight, sorting] = [20 + turn, 2 + (turn % 3), 1]
    return amounts(
      `某增值税一般纳税人购入原材料，价款${price}万元，增值税税额${plain(price * TAX)}万元，运费${freight}万元（不含增值税），入库前挑选整理费${sorting}万元。该批材料的入账成本为（　）万元。`,
      price + freight + sorting, [price, price + freight, price * (1 + TAX) + freight + sorting], '',
      `可以抵扣的增值税不计入成本：${price}＋${freight}＋${sorting}＝${price + freight + sorting}（万元）。`,
    )
  }],
  ['存货', (turn) => {
    const [first, second] = [10 + (turn % 12), 14 + Math.floor(turn / 12)]
    const cost = 100 * first + 200 * second
    // 60 and 240 are the weighted average for 300 kg, 300×(100×first＋400×second)÷500: at turn 0
    // that is 3960 against the right 3800.
    return amounts(
      `某企业采用先进先出法核算存货。月初结存甲材料100千克，单价${first}元；本月购入400千克，单价${second}元；随后生产领用300千克。领用材料的成本为（　）元。`,
      cost, [300 * first, 300 * second, 60 * first + 240 * second], '',
      `先领用月初结存的100千克，再领用购入的200千克：100×${first}＋200×${second}＝${cost}（元）。`,
    )
  }],
  ['存货', (turn) => {
    const [first, second] = [20 + (turn % 12), 25 + 5 * Math.floor(turn / 12)]
    // The second price is a multiple of 5, so its share of 0.6 is whole and the mean has at most
    // one decimal: 23 at turn 0, 23.4 at turn 1.
    const mean = (200 * first + 300 * second) / 500
    return blanks(
      `某企业采用月末一次加权平均法核算存货。月初结存乙材料200件，单位成本${first}元；本月购入300件，单位成本${second}元。本月发出乙材料的单位成本为____元。`,
      [plain(mean)], `加权平均单位成本＝（200×${first}＋300×${second}）÷（200＋300）＝${plain(mean)}（元）。`,
    )
  }],
  ['固定资产', (turn) => {
    const [years, yearly] = [[5, 8, 10][turn % 3]!, 12 + 6 * turn]
    const rest = 2 + (turn % 4)
    // Built up from the yearly amount, so that a month's share comes out in halves: at turn 0 the
    // price is 5×12＋2＝62 and a month takes 1, at turn 1 a month takes 1.5.
    const price = years * yearly + rest
    return amounts(
      `某企业一台设备原价${price}万元，预计使用${years}年，预计净残值${rest}万元，采用年限平均法计提折旧。该设备每月应计提的折旧额为（　）万元。`,
      yearly / 12, [yearly, price / years / 12, yearly / 6], '',
      `年折旧额＝（${price}－${rest}）÷${years}＝${yearly}（万元），月折旧额＝${yearly}÷12＝${plain(yearly / 12)}（万元）。`,
    )
  }],
  ['固定资产', (turn) => {
    const price = 100 + 5 * turn
    // The second year takes 40% of the 60% that the first has left, hence 0.24: 24 of 100 at turn
    // 0. The last wrong amount, 23.04, comes from deducting the residual value first.
    return amounts(
      `某企业一台设备原价${price}万元，预计使用5年，预计净残值4万元，采用双倍余额递减法计提折旧。该设备第二年应计提的折旧额为（　）万元。`,
      price * 0.24, [price * 0.4, (price - 4) / 5, (price - 4) * 0.24], '',
      `年折旧率为40%。第二年折旧额＝（${price}－${price}×40%）×40%＝${plain(price * 0.24)}（万元）。前几年计算时不扣除净残值。`,
    )
  }],
  ['固定资产', (turn) => {
    // What there is to depreciate, a multiple of 15 so that 5÷15 and 4÷15 of it are whole: 10 and
    // 8 at turn 0.
    const whole = 30 + 15 * turn
    return amounts(
      `某企业一台设备原价${whole + 3}万元，预计使用5年，预计净残值3万元，采用年数总和法计提折旧。该设备第一年应计提的折旧额为（　）万元。`,
      whole / 3, [whole / 5, (whole * 4) / 15, (whole + 3) / 3], '',
      `第一年的折旧率为5÷15，折旧额＝（${whole + 3}－3）×5÷15＝${plain(whole / 3)}（万元）。`,
    )
  }],
  ['固定资产', (turn) => {
    const [price, used, cost] = [100 + 2 * turn, 60 + turn, 2]
    const gain = 3 + (turn % 5)
    const sold = price - used + cost + gain
    return amounts(
      `某企业出售一台设备，原价${price}万元，已提折旧${used}万元，取得价款${sold}万元（不含增值税），另支付清理费${cost}万元。出售该设备的净收益为（　）万元。`,
      gain, [gain + cost, sold, price - used], '', `净收益＝${sold}－（${price}－${used}）－${cost}＝${gain}（万元），计入资产处置损益。`,
    )
  }],
  ['无形资产', (turn) => {
    const [price, years] = [60 + 12 * turn, 10]
    // Half a year of a tenth is a twentieth, 3 of 60 at turn 0; `price / 24` counts five months,
    // as if the month of purchase were left out.
    return amounts(
      `某企业7月1日购入一项管理用专利权，成本${price}万元，预计使用${years}年，无残值，采用直线法摊销。当年应摊销的金额为（　）万元。`,
      price / 20, [price / 10, price / 24, price / 12], '',
      `无形资产从当月开始摊销，当年摊销6个月：${price}÷${years}×6÷12＝${plain(price / 20)}（万元）。`,
    )
  }],
  ['实收资本与留存收益', (turn) => {
    const [shares, price] = [1000 + 100 * turn, 3 + (turn % 3)]
    const fee = shares * price * 0.01
    return amounts(
      `某股份有限公司发行普通股${shares}万股，每股面值1元，发行价格每股${price}元，按发行收入的1%支付佣金。应计入资本公积的金额为（　）万元。`,
      shares * (price - 1) - fee, [shares * (price - 1), shares * price - fee, shares], '',
      `资本公积＝${shares}×（${price}－1）－${shares}×${price}×1%＝${plain(shares * (price - 1) - fee)}（万元）。`,
    )
  }],
  ['实收资本与留存收益', (turn) => {
    const profit = 100 + 10 * turn
    return blanks(
      `某公司本年实现净利润${profit}万元，年初未分配利润为50万元，按净利润的10%提取法定盈余公积，不提取任意盈余公积，也不分配股利。年末未分配利润为____万元。`,
      [plain(50 + profit * 0.9)], `年末未分配利润＝50＋${profit}－${profit}×10%＝${plain(50 + profit * 0.9)}（万元）。`,
    )
  }],
  ['利润', (turn) => {
    const [income, cost, gift] = [200 + 10 * turn, 120 + 5 * turn, 2 + (turn % 6)]
    const profit = income - cost - 30
    return amounts(
      `某企业本年营业收入${income}万元，营业成本${cost}万元，税金及附加10万元，管理费用20万元，公益性捐赠支出${gift}万元。不考虑其他因素，该企业本年的营业利润为（　）万元。`,
      profit, [profit - gift, income - cost, profit + 20], '',
      `营业利润＝${income}－${cost}－10－20＝${profit}（万元）。捐赠支出计入营业外支出，不影响营业利润。`,
    )
  }],
  ['利润', (turn) => {
    // The fine is a multiple of 4, so adding it back raises the tax by a whole number: at turn 0,
    // 304÷4＝76 instead of 75.
    const [profit, fine] = [300 + 10 * turn, 4 * (1 + (turn % 5))]
    const tax = (profit + fine) / 4
    return amounts(
      `某企业本年利润总额为${profit}万元，其中包括税收滞纳金支出${fine}万元，无其他纳税调整事项，企业所得税税率为25%。该企业本年应交所得税为（　）万元。`,
      tax, [profit / 4, (profit - fine) / 4, profit + fine], '',
      `税收滞纳金不得税前扣除，应当调增：（${profit}＋${fine}）×25%＝${plain(tax)}（万元）。`,
    )
  }],
  ['资产负债表', (turn) => {
    const [price, used, loss] = [500 + 10 * turn, 100 + 2 * turn, 20]
    const isTrue = turn % 2 === 0
    // On odd turns the impairment is left out: turn 1 shows 510－102＝408, where 388 would be right.
    const shown = price - used - (isTrue ? loss : 0)
    return judgement(
      `某企业年末“固定资产”科目余额为${price}万元，“累计折旧”科目余额为${used}万元，“固定资产减值准备”科目余额为${loss}万元，无固定资产清理。资产负债表中“固定资产”项目应填列${shown}万元。`,
      isTrue, `应填列账面价值：${price}－${used}－${loss}＝${price - used - loss}（万元）。`,
    )
  }],
  ['应交税费', (turn) => {
    const [sold, bought] = [200 + 10 * turn, 100 + 5 * turn]
    return blanks(
      `某增值税一般纳税人本月销售商品取得价款${sold}万元，购进材料价款${bought}万元，均不含增值税，税率为13%，进项税额准予抵扣，无期初留抵税额。本月应交增值税为____万元。`,
      [plain((sold - bought) * TAX)], `应交增值税＝销项税额－进项税额＝${sold}×13%－${bought}×13%＝${plain((sold - bought) * TAX)}（万元）。`,
    )
  }],
]
