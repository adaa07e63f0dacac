/** What it costs to send an order, in yuan: by the number of the district or its beginning, of which the longest counts. */
export const postage: Record<string, number> = {
  '': 6,
  // Inner Mongolia, Hainan, Tibet, Qinghai, Xinjiang
  15: 12, 46: 12, 54: 18, 63: 18, 65: 18,
  // Islands that ships reach once a week
  4603: 35,
  // Taiwan, Hong Kong, Macao
  71: 35, 81: 28, 82: 28,
}
