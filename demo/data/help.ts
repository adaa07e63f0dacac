/** The help centre: answers that hold for this app. */

interface HelpType {
  /**
   * A type can stand with its name alone: 线下活动 has an empty list of questions, and 账号登录 has no
   * picture, so whoever shows them has to cope with both.
   */
  name: string
  /** Among the pictures of the app. */
  picture?: string
  /** `hot`: also stands on the first page. `officialAccount`: only for schools that have one. */
  questions: { title: string; answer: string[]; picture?: string; hot?: true; officialAccount?: true }[]
}

/**
 * Questions have no id, only their place within their type. Five of them are `hot`: two about
 * courses and one each about downloads, exercises and orders. `answer` is a list even for a single
 * text; the one about refunds has two, the second telling what the first doesn't hold for. The
 * answers quote labels of the app, such as “离线缓存”, and figures, such as 365 days of access or 7
 * days until a download, so they have to be changed along with what they describe.
 */
export const helpTypes: HelpType[] = [
  {
    name: '课程学习', picture: 'home/myCourse',
    questions: [
      { title: '买了课程，在哪里学习？', hot: true, answer: ['点底部的“学习”，您的课程和直播都在那里。点一门课程，就会从上次停下的地方继续。'] },
      { title: '课程可以学多久？', hot: true, answer: ['付款后365天内有效，课程卡片上写着到期日。到期前30天，您会在“我的消息”里收到提醒。'] },
      { title: '怎样加快播放速度？', answer: ['播放时点一下画面，点右下角的全屏图标，再点“倍速”。'] },
      { title: '听课时有疑问，怎样问老师？', answer: ['在播放页打开“提问”，写下问题，也可以附上图片。老师回答后，您会在“我的消息”里收到通知。'] },
    ],
  },
  {
    name: '离线缓存', picture: 'me/huancun',
    questions: [
      { title: '没有网络时，怎样听课？', hot: true, answer: ['先在有网络时打开课程，点“下载视频”，选好要听的课。下载完成后，在“我的”→“离线缓存”里播放，不用流量。'] },
      { title: '为什么刚买的课程不能下载？', answer: ['购买满7天后才能下载。在此之前，您可以在线学习。'] },
      { title: '换了手机，下载的课还在吗？', answer: ['视频保存在原来的手机里。请在新手机上重新下载。'] },
    ],
  },
  {
    name: '题库练习', picture: 'home/tiku',
    questions: [
      { title: '做错的题在哪里？', hot: true, answer: ['答错的题会自动收好：点底部的“题库”，再点“我的错题”。'] },
      { title: '做到一半退出了，答案还在吗？', answer: ['还在。再次打开，可以从停下的那道题继续。'] },
    ],
  },
  {
    name: '订单退款', picture: 'me/dingdan',
    questions: [
      { title: '图书什么时候发货？', answer: ['发货后，您会在“我的消息”里收到通知，并在“我的”→“我的订单”里看到物流。'] },
      { title: '怎样申请退款？', hot: true, answer: ['打开“我的”→“我的订单”，点这个订单，再点“申请退款”。', '课程和题库会员不能在这里退款，请联系客服。'] },
    ],
  },
  {
    name: '账号登录',
    questions: [
      { title: '忘记密码怎么办？', answer: ['在登录页点“忘记密码?”，用短信验证码设置新密码。也可以不用密码，直接用手机号快捷登录。'] },
      { title: '怎样更换手机号码？', answer: ['打开“我的”，点头像进入个人资料，再点“手机号码”。'] },
      {
        title: '怎样关注学校的公众号？', picture: 'bind/scan', officialAccount: true,
        answer: ['在“我的”里点“绑定公众号，享督学服务”，保存图片，再用微信的“扫一扫”打开它。'],
      },
    ],
  },
  { name: '线下活动', picture: 'home/mianshou', questions: [] },
]

/** A school that hasn't written any. */
export const WITHOUT_HELP = 300
