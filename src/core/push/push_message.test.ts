import { expect, test } from 'vitest'
import { notificationLocation } from './notification_location'
import { PushMessage, pushMessageFromRemote } from './push_message'

test.each([
  ['lead_conversation', 'c 1&x', '', '/leads?tab=inbox&conversation=c%201%26x'],
  ['lead_conversation', '', '/billing', '/leads?tab=inbox'],
  ['support_ticket', 't/1', '', '/support-tickets?ticket=t%2F1'],
  ['filing', '7', '/billing', '/filing'],
  ['admin_gift', '', '', '/billing'],
  ['Filing', '', 'https://panel.example/guide/', '/guide'],
  ['constructor', '', '', '/notifications'],
  ['listing', '7', 'https://evil.example/guide', '/notifications'],
])('target %s %j with the link %j opens %s', (targetType, targetId, href, location) => {
  expect(notificationLocation({ targetType, targetId, href }, 'https://panel.example')).toBe(location)
})

test("a message's data becomes trimmed texts, its title stays as it is, and a payload keeps all of it", () => {
  const message = pushMessageFromRemote({
    data: { notification_id: 15, kind: 'lead', href: ' /leads ', target_type: 'contact', target_id: null },
    notification: { title: ' a', body: 'b' },
  })
  expect(PushMessage.toPayload(message)).toBe(
    '{"notification_id":"15","kind":"lead","href":"/leads","target_type":"contact","target_id":"","title":" a","body":"b"}',
  )
  expect(PushMessage.fromPayload(PushMessage.toPayload(message))).toEqual(message)
  expect(PushMessage.fromPayload('{"title":1}')?.title).toBe('')
  expect(['{', '[1]', '', null].map(PushMessage.fromPayload)).toEqual([null, null, null, null])
})
