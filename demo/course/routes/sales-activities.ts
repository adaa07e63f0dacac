/*
 * Shows one sales activity of the school, with its end at 22:00 and a row for each of its courses.
 * Rows are built from the same courseRow as elsewhere, so prices aren't kept twice.
 */
import { salesActivities } from '../../data/sales-activities'
import { dateTimeText, daysFromNow } from '../../dates'
import { same } from '../../fields'
import { schoolOf } from '../../school/catalogue'
import { ok, Refusal, type Routes } from '../../topic'
import { courseRow, findCourse } from '../courses'

const HOUR = 3600

/** The course's own price is that of the activity: so the checkout asks for it too. */
function productRow(courseId: number) {
  // Each course id in an activity has to exist, as nothing here catches a missing one. In the row,
  // salePrice is the price before the reduction and discounTsalePrice the one to pay. The discount
  // is in tenths with one decimal: 199 instead of 299 gives 67 / 10, so 6.7.
  const { courseName, icon, className, hours, teachers, salePrice, primaryPrice, useNum } = courseRow(findCourse(courseId)!)
  return {
    courseId,
    courseName,
    icon,
    className,
    teachers,
    useNum,
    totalTimes: hours * HOUR,
    discounTsalePrice: salePrice,
    discount: Math.round((salePrice / primaryPrice) * 100) / 10,
    salePrice: primaryPrice,
  }
}

export const routes: Routes = {
  'GET /api2/activitytopics/info': (call) => {
    const activity = salesActivities.find(({ id, schoolId }) => same(id, call.data.activityId) && schoolId === schoolOf(call).id)
    if (!activity) throw new Refusal(404, '活动不存在')
    const { id: activityId, banner, day, courseIds } = activity
    return ok({
      activityId,
      wapIcon: `/static/images/banners/${banner}.svg`,
      downTime: dateTimeText(daysFromNow(day, '22:00')),
      productList: courseIds.map(productRow),
    })
  },
}
