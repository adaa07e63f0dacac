import { config } from '@/config'
import { createDrawing, schoolNow } from '@/runtime'
import { FAILED, type ProofApplication } from '@/services/learning/proofs'
import { formatDate } from '@/utils/format-date'

/** The proof is laid out on a width of 375, and drawn so much larger that it can be read in print. */
const SCALE = 3
const WIDTH = 375
const HEIGHT = 294
const ROW = 26
/** So many subjects fit on the usual sheet. */
const ROWS = 5
/** Where the columns of the table begin, and where the last one ends. */
const COLUMNS = [48, 215, 270, 327]
const TOP = 137

const RED = '#FF3A3A'
const GREY = '#333333'
const BLUE = '#2922B6'

/** Draws the proof of the hours that somebody has studied, and returns its address. It rejects when its background can't be had. */
export async function drawProof({ name, cardNumber, phoneNumber, majorName, subjectList }: ProofApplication): Promise<string> {
  const height = HEIGHT + Math.max(0, subjectList.length - ROWS) * ROW
  const drawing = createDrawing(WIDTH * SCALE, height * SCALE)
  const text = (words: string, x: number, y: number, { size = 8, color = GREY, bold = false, isCentred = false } = {}): void =>
    void drawing.text(words, { x: x * SCALE, y: y * SCALE, size: size * SCALE, color, bold, isCentred })

  await drawing.picture(`${config.imageUrl}/learning-proof.svg`, { x: 0, y: 0, width: WIDTH * SCALE, height: height * SCALE }, { isStretched: true })
  text(`${formatDate(new Date(schoolNow()), 'YYYY')}年${majorName}学时证明`, COLUMNS[0]!, 59, { size: 15, color: RED, bold: true })
  text(`学员姓名：${name}`, COLUMNS[0]!, 81)
  text(`身份证号：${cardNumber}`, COLUMNS[0]!, 98)
  text(`电话号码：${phoneNumber}`, COLUMNS[0]!, 115)

  const rows = subjectList.map(({ majorName, classHours, pass }) => [majorName ?? '', String(classHours ?? 0), pass || '无'])
  for (const [index, row] of [['科目', '完成学时', '考试情况'], ...rows].entries()) {
    const y = TOP + index * ROW
    for (const [column, words] of row.entries()) {
      const [x, end] = [COLUMNS[column]!, COLUMNS[column + 1]!]
      drawing.frame({ x: x * SCALE, y: y * SCALE, width: (end - x) * SCALE, height: ROW * SCALE }, BLUE, SCALE / 2)
      text(words, (x + end) / 2, y + 17, { color: words === FAILED ? RED : GREY, isCentred: true })
    }
  }
  return drawing.address()
}
