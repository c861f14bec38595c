import { html, raw } from 'hono/html'

/** A public page. It lies on the API's origin, so every text of the agent's goes through `html`, which escapes it. */
export const htmlPage = (title: string, style: string, body: unknown) => html`<!doctype html>
<html lang="fa" dir="rtl">
  <meta charset="utf-8">
  <meta name="viewport" content="width=device-width, initial-scale=1">
  <link rel="icon" href="/favicon.svg">
  <title>${title}</title>
  <style>${raw(style)}</style>
  ${body}
</html>`
