import type { Id } from '@/utils/ids'

/** The member's own choice of a self-study specialty, as the member record carries it. */
export interface MajorObject {
  specialtyId?: Id | null
  majorId?: Id | null
  majorName?: string
  /** Ids of the region path, comma-separated; the third is the province. */
  ancestors?: string
}

/** The signed-in member. Nobody is signed in while `userId` is empty. */
export interface UserInfo {
  userId?: Id
  uid?: Id
  isBind?: boolean
  phonenumber?: string
  phone?: string
  majorId?: Id | null
  majorObject?: MajorObject | null
  nickname?: string
  nickName?: string
  name?: string
  realName?: string
  avatar?: string
  orgDeptId?: Id
  nowMoney?: number
  brokeragePrice?: number
  integral?: number
  experience?: number
  level?: number
  vip?: boolean
  vipName?: string
  vipIcon?: string
  subscribe?: boolean
  rechargeSwitch?: boolean
  messageNum?: number
}

/** The current school's settings. */
export interface OrgInfo {
  orgDeptId?: Id
  school_name?: string
  deptName?: string
  schoolShareDesc?: string
  school_domain_name?: string
  school_color_logo?: string
  school_white_logo?: string
  school_icon?: string
  school_video_log?: string
  /** Comma-separated pictures of the first-launch guide. */
  school_app_start_images?: string
  customer_service_qrcode?: string
  customer_service_wechat?: string
  customer_service_phone?: string
  customer_service_link?: string
  wechat_appid?: string
  wx_routine_appid?: string
  wxLiveAppId?: string
  wxLiveGhId?: string
  /** 1: trial lessons for members only; 2: none; anything else: for everyone. */
  auditionType?: number
  /** 0: nothing can be bought in the app; 1: it can. */
  isPay?: number
  /** 0 shows the list price beside the sale price. */
  isShowPrimaryPrice?: number
  yue_pay_switch?: number
  pay_wx_app_switch?: number
  ali_pay_switch?: number
  integral_money_switch?: string
  /** 1: that is going on, until `sysUpdatingTime`. */
  isSysUpdating?: number
  sysUpdatingTime?: string
  sysUpdatingIcon?: string
  loginNum?: number
  remark?: string
  isOrgShow?: string | number
  version?: string
  ccLeaderAppId?: string
  ccOrgAppId?: string
  quoteId?: string
}

export interface ShareInfo {
  title: string
  imageUrl: string
  path: string
  orgDeptId: Id
  [setting: string]: unknown
}

/** One subject of a major. `isShow`: 0 = offered in choosers, 1 = hidden by the learner. */
export interface Subject {
  value: Id | null
  label: string
  subjectId?: Id
  subjectName?: string
  abbrName?: string
  isShow?: number
  /** By which the question bank knows a self-study subject. */
  subjectVersionId?: Id
}

export interface Major {
  value: Id
  label: string
  children?: Subject[]
}

/** "zk" is the self-study exam; the children of "gx" are years; any other code is an ordinary category. */
export interface MajorCategory {
  code: string
  value: Id
  label: string
  children?: Major[]
}

/** A specialty of the self-study exam in one province. */
export interface ZkSpecialty extends Major {
  majorId: Id
  majorName: string
  /** Becomes the current major's id while the learner studies this specialty. */
  specialtyId: Id
  ancestors: string
  adress?: Id
}

/** An exam intention: a major, or a self-study specialty when it has a `specialtyId`. */
export type FavorMajor = Major &
  Partial<Omit<ZkSpecialty, keyof Major>> & {
    /** Whose intention it is; none for what a guest has picked. */
    memberId?: Id
    /** Picked on this phone, and not yet known to the service. */
    isUntold?: boolean
  }

/** A province of the self-study exam. */
export interface Area {
  label: string
  value: Id | null
}

export interface ExamAuthInfo {
  benefits: { code: string }[]
  finishTime: string | null
  openVip: boolean
  vipId?: Id
  /** The subject that it was asked for. */
  subjectId?: Id | null
}

/** The video-cloud accounts of the platform and of the school. */
export interface CcPlay {
  ccLeaderAppId: string
  ccLeaderSecret: string | null
  ccOrgAppId: string
  ccOrgSecret: string | null
}

/** A shortcut of the home page; its label decides where it leads. */
export interface IconItem {
  label: string
  icon: string
  isAdd?: boolean
}

/** A lesson in the download queue or among the finished downloads. */
export interface DownloadItem {
  chapterId: Id
  chapterName: string
  /** The package through which it is studied, else its course. */
  courseId: Id
  /** Always its course. */
  selectCourseId: Id
  videoId?: Id | null
  ccVideoId?: string | null
  /** Whose account in the video cloud it belongs to: 0 the school's, 1 the platform's. */
  isLeader?: Id
  serviceProvider?: Id
  /** One of `DOWNLOAD`. */
  downloadStatus: number
  /** A percentage. */
  progress: number
  /** Such as 512K or 3M. */
  curMBytes: string
  totalMBytes: string
  /** Such as 356K/S. */
  downloadSpeed: string
  /** The school's record of this download. */
  downloadId?: Id
  /** Where the finished video lies. */
  videoPath?: string
  videoSizeBytes?: number
  /** It came through the download plugin, which needs what follows to delete it. */
  isNew?: boolean
  androidCache?: unknown
  iosCache?: unknown
  definition?: unknown
  /** How much of it has been watched, as a percentage, and where it goes on without a network. */
  playProgress?: number
  initialTime?: number
}

/** What the offline pages need of a course with downloads. */
export interface DownloadedCourse {
  courseId: Id
  courseName: string
  courseType: number
  icon?: string
  iconZfx?: string
  majorName?: string
  className?: string
  hours?: number
  validText?: string
  canDownload?: number
  useStatus: number
  objectType?: number
  chapters: Chapter[]
}

/** A lecture file that lies on the phone. */
export interface SavedLectureFile {
  name: string
  link: string
  filePath: string
}

/** The last played lesson. */
export interface RecordInfo {
  courseId: Id
  courseName: string
  playTime: number
  learnProcess: number
  isAudition?: number
  mealId?: Id
  goodsId?: Id
  icon?: string
}

/** A replay of a live lesson; it can be watched once `recordStatus` is 1. */
export interface LiveRecord {
  id: Id
  recordStatus?: number
  replayUrl?: string
}

/** A lesson, or a section with its lessons in `childrens`. */
export interface Chapter {
  chapterId: Id
  chapterName: string
  courseId?: Id
  childrens: Chapter[]
  /** 1 and 2 are recorded, 3 is a live lesson, which may have been recorded since, 4 an article. */
  type: number
  videoId?: Id | null
  /** Its id in the video cloud, which goes before the other one. */
  ccVideoId?: string | null
  /** Who carries the video or the live room. */
  serviceProvider?: Id
  /** Whose account in the video cloud it belongs to: 0 the school's, 1 the platform's. */
  isLeader?: Id
  /** 1: can be watched before the course is bought. */
  isAudition: number
  /** 1: it has come since the course began. */
  isNew?: number
  /** 1 live now, 2 to come, 3 over. */
  liveStatus: number
  liveNo?: Id
  broId?: Id
  liveStartTime?: string
  liveEndTime?: string
  liveTimeText?: string
  records?: LiveRecord[] | null
  /** In seconds. */
  dateLength?: number
  dateLengthText?: string
}
