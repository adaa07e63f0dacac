/** By price, or by sales (`stock`): 0 not at all, 1 upwards, 2 downwards; of all products or of the new ones (`nows`). */
export interface Sorting {
  price: 0 | 1 | 2
  stock: 0 | 1 | 2
  nows: boolean
}

/** As the shop knows them. */
export const orders = ['', 'asc', 'desc'] as const
