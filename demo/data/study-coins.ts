/** What the App Store sells on iPhones: study coins, each worth one yuan. */
export const coinProducts = [6, 30, 68, 98, 198, 298, 518, 998, 1998].map((money, index) => ({
  appleProductId: index + 1,
  productid: `coins.${money}`,
  coin: money,
  money,
  /** Offered first; the others stand on a page of their own. */
  isDefault: [30, 68, 198, 298, 518, 998].includes(money),
}))
