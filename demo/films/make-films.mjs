/**
 * Makes the demo school's films anew, beside this file: `node demo/films/make-films.mjs`, with Debian's packages
 * ffmpeg, espeak-ng and fonts-noto-cjk; names behind it make only those films. `demo/data/films.ts` says where and how they are served.
 */
import { execFileSync } from 'node:child_process'
import { copyFileSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'

const FONT = '/usr/share/fonts/opentype/noto/NotoSansCJK-Bold.ttc'
/** Seconds that each part of a film takes. */
const PART = 20

const sizes = { 360: '640x360', 480: '854x480', 720: '1280x720' }

/** Each part is a line on the picture and what is said meanwhile. */
const films = [
  {
    name: 'listen',
    hasSoundFile: true,
    title: '怎样听一节课',
    color: '#1d5fbf',
    sizes: [360, 480, 720],
    parts: [
      ['先看目录，再点播放', '听课之前，先花两分钟看一遍目录。知道这一讲在整门课里的位置，听的时候就不容易走神。把不认识的词圈出来，等老师讲到它。'],
      ['一次只听一个知识点', '路上时间短，不必一口气听完。一个知识点大约十分钟，听完就停一停，用自己的话说一遍。说不出来的地方，就是要再听的地方。'],
      ['听不懂，先往下走', '遇到听不懂的地方，先记下时间，继续往下听。后面的例题常常会把它讲清楚。听完整节，再回到记下的时间，重新听那一小段。'],
      ['例题自己先做一遍', '老师读完题目，请先暂停，自己做一遍。做对了，听听老师有没有更快的办法。做错了，看看是哪一步想偏了。这样听一题，胜过抄十题。'],
      ['熟悉的内容加速听', '已经会的内容，可以调快一点。新的内容，请用正常的速度。速度是为了省时间，不是为了赶进度。听得懂，才算听过。'],
      ['听完写下三句话', '最后，合上手机，写下三句话。这节课讲了什么，哪一点最重要，还有哪里不明白。三句话写得出来，这节课就是你的了。'],
    ],
  },
  {
    name: 'notes',
    title: '怎样做课堂笔记',
    color: '#0d7a5f',
    sizes: [360, 480, 720],
    parts: [
      ['笔记是写给以后的自己', '笔记不是把老师的话抄下来，而是写给三个星期以后的自己。那时候你只有十分钟，所以只写看一眼就能想起来的东西。'],
      ['一页分成三块', '把一页纸分成三块。右边写内容，左边写问题，下面留两行写总结。复习的时候，盖住右边，只看左边的问题，试着回答。'],
      ['记关键词，不记整句', '一个概念，用两三个关键词就够了。比如时间，条件，例外。考试考的往往就是这几个词，整句话反而会把它们藏起来。'],
      ['数字和期限单独列表', '数字，比例，期限，最容易混。把它们单独列成一张表，相近的放在一起比较。每天看一遍，一个星期就能分清楚。'],
      ['错题写原因，不抄题目', '错题不用抄题目，写下题号和做错的原因就好。是概念不清，是看漏了字，还是算错了数。原因写多了，你会发现自己总在同一个地方摔倒。'],
      ['当天整理五分钟', '睡觉之前，花五分钟看看今天的笔记。补上漏掉的，划掉多余的。五分钟不长，却能让你明天不用从头再来。'],
    ],
  },
  {
    name: 'exercises',
    title: '怎样刷题更有效',
    color: '#b4530a',
    sizes: [360],
    parts: [
      ['先学后练，隔天再练', '学完一节，当天做十道题，看看听懂了没有。隔一天，再做十道，看看记住了没有。第二次做，比第一次更有用。'],
      ['限时做，不翻书', '做题的时候，请计时，也不要翻书。考场上没有书，平时就要习惯自己想。想不出来，先跳过去，最后再回来。'],
      ['读题先找限定词', '很多题不是不会，是看错了。读题先找限定词，正确的是，错误的是，不包括，至少。找到了，就在下面划一道线。'],
      ['选项一个一个排除', '拿不准的时候，先排除肯定不对的。排除两个，机会就大了一倍。多选题宁可少选，也不要凭感觉多选。'],
      ['错题隔三天重做', '做错的题，三天以后重新做。又错了，再隔三天。连续做对两次，才可以从错题本里删掉。'],
      ['每周一套完整的卷子', '每个星期，找一段完整的时间，做一套完整的卷子。练的不只是知识，还有速度和耐心。做完当天就看解析，不要留到下个星期。'],
    ],
  },
  {
    name: 'review',
    title: '怎样安排复习',
    color: '#6b3fa0',
    sizes: [360],
    parts: [
      ['从考试那天往回数', '拿出日历，从考试那天往回数。最后两个星期留给模拟卷，再往前一个月留给错题。剩下的日子，才是学新内容的时间。'],
      ['每天固定一个时间', '上班的人，没有大块的时间，但是可以有固定的时间。早上的公交车，中午的半小时，晚上睡觉之前。固定了，就不用每天下决心。'],
      ['重点先学，难点后学', '分值高的章节先学，又难又少考的章节后学。先拿到能拿的分，心里就不慌了。学有余力，再去啃硬骨头。'],
      ['一天，三天，七天', '今天学的内容，明天看一遍，三天以后看一遍，七天以后再看一遍。每次只要几分钟。隔的时间越来越长，记得却越来越牢。'],
      ['留一天什么都不补', '每个星期留出一天，不安排新任务。落下的可以补，没有落下就休息。计划里有空，才不会一乱全乱。'],
      ['考前一晚早点睡', '考试前一天晚上，不要再学新东西。看看自己的笔记，准备好证件和文具，早点睡。你已经准备好了，祝你考试顺利。'],
    ],
  },
]

films.push({ name: 'methods', title: '学习方法全讲', color: '#8a1f4b', sizes: [360], parts: films.flatMap(({ parts }) => parts) })

const work = mkdtempSync(join(tmpdir(), 'films-'))
const ffmpeg = (...words) => execFileSync('ffmpeg', ['-hide_banner', '-loglevel', 'error', '-y', ...words.flat()])

const plain = ['-movflags', '+faststart', '-map_metadata', '-1', '-fflags', '+bitexact']
const fileOf = (name) => fileURLToPath(new URL(name, import.meta.url))

/** One line of text, from one second to another. */
function text(words, style, from, to) {
  const file = join(work, `${Math.random()}.txt`)
  writeFileSync(file, words)
  const when = to ? `:enable='between(t,${from},${to - 0.05})'` : ''
  return `drawtext=fontfile=${FONT}:textfile=${file}:fontcolor=white:${style}${when}`
}

function speak(film) {
  const spoken = film.parts.map(([, words], index) => {
    const file = join(work, `${film.name}-${index}.wav`)
    execFileSync('espeak-ng', ['-v', 'cmn', '-s', '175', '-w', file, words])
    return file
  })
  const parts = spoken.map((_, index) => `[${index}]apad=whole_dur=${PART},atrim=end=${PART}[a${index}]`)
  const all = spoken.map((_, index) => `[a${index}]`).join('')
  const file = join(work, `${film.name}.wav`)
  ffmpeg(
    spoken.flatMap((part) => ['-i', part]),
    ['-filter_complex', `${parts.join(';')};${all}concat=n=${spoken.length}:v=0:a=1`, file],
  )
  return file
}

const wanted = process.argv.slice(2)
for (const film of films.filter(({ name }) => !wanted.length || wanted.includes(name))) {
  const sound = speak(film)
  const seconds = film.parts.length * PART
  const picture = [
    // The top belongs to the app's back arrow and the school's logo; the colour of the left edge tells the films apart.
    text(film.title, 'fontsize=52:x=80:y=170:alpha=0.8'),
    'drawbox=x=80:y=250:w=1120:h=4:color=white@0.4:t=fill',
    ...film.parts.flatMap(([line], index) => [
      text(`${(index % 6) + 1}`, 'fontsize=150:x=80:y=290:alpha=0.35', index * PART, (index + 1) * PART),
      text(line, 'fontsize=76:x=230:y=338', index * PART, (index + 1) * PART),
    ]),
    `drawtext=fontfile=${FONT}:text='%{eif\\:t/60\\:d\\:2}\\:%{eif\\:mod(t,60)\\:d\\:2}':fontcolor=white:fontsize=88:x=w-tw-80:y=510`,
  ]
  for (const size of film.sizes) {
    ffmpeg(
      ['-f', 'lavfi', '-i', `color=c=${film.color}:s=1280x720:r=5:d=${seconds}`, '-i', sound],
      ['-vf', [...picture, `scale=${sizes[size].replace('x', ':')}:flags=lanczos`].join(',')],
      // A key frame every 4 s, so that a learner gets to their second fast.
      ['-c:v', 'libx264', '-preset', 'veryslow', '-tune', 'animation', '-crf', '31', '-pix_fmt', 'yuv420p', '-g', '20', '-bf', '0'],
      ['-c:a', 'aac', '-b:a', '20k', '-ar', '16000', '-ac', '1'],
      // A short table of contents, and at the head: the less stands before the first picture, the sooner it is there.
      ['-chunk_duration', '1000000', ...plain],
      fileOf(`${film.name}-${size}.mp4`),
    )
  }
  if (film.hasSoundFile) ffmpeg(['-i', fileOf(`${film.name}-480.mp4`), '-vn', '-c', 'copy'], [...plain, fileOf(`${film.name}.m4a`)])
}
rmSync(work, { recursive: true })
// Those that anybody may watch, at an address that stays.
for (const name of ['exercises', 'methods']) copyFileSync(fileOf(`${name}-360.mp4`), fileOf(`../static/previews/${name}.mp4`))
