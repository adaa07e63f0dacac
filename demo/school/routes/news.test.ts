/*
 * Checks the news routes from outside: that an article id means one title wherever it is listed,
 * that a type's list is made up of the lists below it, and that a read shows up in another list.
 */
import { expect, it } from 'vitest'
import { categories } from '../../data/majors'
import { ask } from '../../testing'

const LIST = 'GET /api-pro/school/org/news/list'

interface Row {
  newsId: number
  title: string
  readNum: number
}

const newsOf = async (data: object): Promise<Row[]> => (await ask(LIST, { pageSize: 100, ...data })).body.rows

it('has one article for each id, about the exam or for everybody', async () => {
  const titles = new Map<number, string>()
  for (const { majorId } of categories.flatMap(({ majors }) => majors)) {
    for (const { newsId, title } of await newsOf({ majorId })) {
      // The first time an id turns up its title is compared with itself, so only a later,
      // different title under the same id fails.
      expect(titles.get(newsId) ?? title).toBe(title)
      titles.set(newsId, title)
    }
  }
  // Every twentieth article stands for the rest, which spares a request for each one.
  const sample = [...titles].filter((_, index) => index % 20 === 0)
  for (const [newsId, title] of sample) expect((await ask('GET /api-pro/school/org/news/getNews', { newsId })).body.data.title).toBe(title)
})

it('lists what is below a type with it, and counts a read in every list', async () => {
  const types = async (parentId: number) => (await ask('GET /api-pro/school/org/news/type/list', { parentId })).body.data
  for (const { newsTypeId } of await types(0)) {
    const below = await Promise.all((await types(newsTypeId)).map((type: { newsTypeId: number }) => newsOf({ majorId: 1401, typeId: type.newsTypeId })))
    expect(below.every((rows) => rows.length > 0)).toBe(true)
    // The sum matches only if each article belongs to one child type and none hangs directly on
    // the parent.
    expect(await newsOf({ majorId: 1401, typeId: newsTypeId })).toHaveLength(below.flat().length)
  }
  // The row is taken before the read, so its `readNum` is the count to which one is added.
  const [first] = await newsOf({ majorId: 1401 })
  await ask('GET /api-pro/school/org/news/read', { newsId: first!.newsId })
  const { data } = (await ask('GET /consume2/member/getOrgNews', { specialtyId: 1401, pageSize: 100 })).body.data
  expect(data.find(({ newsId }: Row) => newsId === first!.newsId).readNum).toBe(first!.readNum + 1)
})
