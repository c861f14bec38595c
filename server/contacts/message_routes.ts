import { smsUnits } from '../../src/features/contacts/domain/sms_units'
import { api, type Body, bodyOf, ok, refuseInvalid, textOf, textsOf } from '../api'
import { reserveSms, returnSms } from '../credits'
import type { Demo } from '../demo'
import { startJob } from '../jobs'
import { notify } from '../routes/push'
import type { Account } from '../seeds/account'
import { contactsOf, messagesOf, REJECTION_REASON, type StoredMessage } from '../seeds/contacts'
import { isoTime } from '../store'
import { reader, writer } from './book'
import { findContacts, nameOf } from './contact'

const SHOWN_REQUESTS = 100
const MAX_PICKED_RECIPIENTS = 100
const MAX_MESSAGE_LENGTH = 1000
const REVIEW_MS = 20_000

export const messageRoutes = api()
  .get('/contacts/messages', c => {
    const account = reader(c)
    const byPhone = new Map(contactsOf(account).map(contact => [contact.phone, contact]))
    const messageJson = (message: StoredMessage) => ({
      ...message,
      recipients: message.phones.length,
      contacts: message.phones
        .flatMap(phone => byPhone.get(phone) ?? [])
        .map(contact => ({ id: contact.id, name: nameOf(contact), phone: contact.phone })),
    })
    return ok(c, messagesOf(account).slice(0, SHOWN_REQUESTS).map(messageJson))
  })
  .post('/contacts/messages', async c => {
    const account = writer(c)
    const body = await bodyOf(c)
    const known = messagesOf(account).find(({ request_id }) => request_id === body.request_id)
    const { status, phones } = known ?? fileRequest(c.env, account, body)
    return ok(c, { status, recipients: phones.length })
  })

function fileRequest(demo: Demo, account: Account, body: Body): StoredMessage {
  const ids = new Set(textsOf(body.contact_ids).filter(Boolean))
  const recipients =
    body.all === true
      ? findContacts(contactsOf(account), Object(body.filter))
      : contactsOf(account).filter(({ id }) => ids.has(id))
  const message = textOf(body.message).trim()
  refuseInvalid({
    ...(!textOf(body.request_id) && { request_id: 'شناسهٔ درخواست فرستاده نشده است.' }),
    ...((!message || message.length > MAX_MESSAGE_LENGTH) && { message: 'متن پیام باید ۱ تا ۱۰۰۰ نویسه باشد.' }),
    ...(recipients.length === 0 && { contact_ids: 'گیرنده‌ای برای این پیام پیدا نشد.' }),
    ...(ids.size > MAX_PICKED_RECIPIENTS && { contact_ids: 'در هر درخواست حداکثر ۱۰۰ مخاطب پذیرفته می‌شود.' }),
  })
  const request: StoredMessage = {
    request_id: textOf(body.request_id),
    message,
    phones: recipients.map(({ phone }) => phone),
    units: recipients.length * smsUnits(message),
    created_at: isoTime(demo.now()),
    status: 'reserved',
    review_status: 'pending',
    reason: '',
  }
  reserveSms(account, request.units)
  messagesOf(account).unshift(request)
  startReview(demo, account, request)
  return request
}

/** The administrator approves every request, except after `failNextJob('sms_review')`. */
function startReview(demo: Demo, account: Account, request: StoredMessage) {
  const decide = (title: string, decision: Partial<StoredMessage>) => {
    Object.assign(request, decision)
    notify(demo, account, { title, body: request.reason || request.message, href: '/contacts' })
  }
  startJob(demo, {
    kind: 'sms_review',
    runningMs: REVIEW_MS,
    onDone: () => decide('پیامک شما تأیید و ارسال شد', { review_status: 'approved', status: 'sent' }),
    onFailed: () => {
      returnSms(account, request.units)
      decide('درخواست پیامک شما تأیید نشد', { review_status: 'rejected', status: 'failed', reason: REJECTION_REASON })
    },
  })
}
