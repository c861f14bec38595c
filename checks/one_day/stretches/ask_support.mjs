import { expect } from '../phone.mjs'
import { canNotify } from './sign_in.mjs'

export async function askSupport({ openFromMore, page, part, role, sees, server, tap, text }, day) {
  await openFromMore('تیکت به پشتیبانی')
  await tap('ثبت تیکت جدید')
  await role('textbox', 'عنوان').fill(day.ticket)
  await role('textbox', 'متن').fill('نشانی تور را کجا پیدا کنم؟')
  await tap('ارسال تیکت')
  await sees('تیکت شما ثبت شد.')

  await server.flipSwitch('answerTicket', day.ticketAnswer)
  const shownByWorker = () =>
    page.evaluate(async () => (await (await navigator.serviceWorker.ready).getNotifications()).map(({ body }) => body))
  if (await canNotify(page)) await expect.poll(shownByWorker).toContain(day.ticketAnswer)
  await openFromMore('اعلان‌ها و پشتیبانی')
  await text(day.ticketAnswer).click()
  await expect(part('ticket-reply-card')).toContainText(day.ticketAnswer)
}
