import { number } from '../fields'
import { listed, picturesOf, type Product } from '../shop/products'

/** The shop's books, as the school's lists of courses name them. */

const BOOK = 4

const books = listed.filter(({ kind }) => kind === 'book')

const bookRow = ({ id, name, image, price, otPrice, sales }: Product) => ({
  courseId: id,
  goodsId: id,
  courseType: BOOK,
  courseName: name,
  icon: image,
  iconZfx: image,
  salePrice: number(price),
  primaryPrice: number(otPrice),
  isFreeGet: 0,
  useNum: sales,
})

export const bookRows = books.map(bookRow)

/** The school's editors write "#" where they mean "=". */
const descriptionOf = (book: Product): string => {
  const [, inside, points] = picturesOf(book)
  return `<p>${book.info}。</p><p><IMG src="${inside}" width="1200"></p><h3>怎么用这本书</h3>
<p>第一遍 # 读懂，第二遍 # 做对，第三遍 # 记住。每章末尾都留了空白，随手写下自己的错因。</p><p><img src="${points}"></p>`
}

/** Undefined unless it is the id of a book. */
export function bookInfo(id: unknown) {
  const book = books.find((own) => own.id === number(id))
  return book && { ...bookRow(book), courseBook: { bookDesc: descriptionOf(book) } }
}
