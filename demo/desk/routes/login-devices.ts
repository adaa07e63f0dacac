/*
 * Lists the devices tied to members as rows for the desk and takes the post that unties one. Each
 * row carries the member's id and the device's id, and the route looks the member up again by the
 * first before it releases the device.
 */
import { endSessions } from '../../account/access'
import { phonesOf, releasePhone } from '../../account/devices'
import { members } from '../../account/members'
import { escapeHtml, number, same } from '../../fields'
import { Refusal, type Call, type Routes } from '../../topic'
import { deskEntry, toDesk } from '../parts'

/** Phones that the school's office can release, so that another one may use the account. */
export const boundPhones = (call: Call): string[] =>
  [...members(call).values()].flatMap((member) =>
    phonesOf(member).map(({ deviceId, deviceName, createTime }) => {
      const words = `${member.account || member.phone || member.nickname}，${deviceName}，上次登录 ${createTime}`
      return deskEntry('/demo/office/phone', { userId: member.userId, deviceId: escapeHtml(deviceId) }, escapeHtml(words), 'answer', { release: '解除绑定' })
    }),
  )

export const routes: Routes = {
  'POST /demo/office/phone': (call) => {
    const { userId, deviceId } = call.data
    const member = members(call).get(number(userId))
    if (!member) throw new Refusal(404, '没有这个学员', 404)
    releasePhone(member, deviceId)
    // Releasing the device is followed by ending sessions: the test picks those of this member on
    // this device, so sessions on the member's other devices don't match.
    endSessions(call, (session) => session.userId === member.userId && same(session.deviceId, deviceId))
    return toDesk()
  },
}
