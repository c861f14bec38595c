import { expect, test } from 'vitest'
import { allowedHosts, checkSettings } from './settings.ts'

const settings = {
  VITE_API_BASE_URL: 'https://api.example/v1',
  VITE_PUBLIC_SITE_URL: 'https://www.example',
  VITE_PANEL_URL: 'https://web.example:8443/fa/',
  VITE_ALLOWED_HOSTS: 'https://media.example https://*.media.example',
  VITE_DIVAR_IMAGE_HOST: 'ads.example',
  VITE_FIREBASE_APP_ID: '1:2:web:3',
  VITE_FIREBASE_API_KEY: 'key',
  VITE_FIREBASE_PROJECT_ID: 'panel',
  VITE_FIREBASE_SENDER_ID: '2',
}

test.each([
  [
    'the hosts of the other settings are added to the list',
    {},
    'https://media.example https://*.media.example https://api.example https://web.example:8443 ' +
      'https://ads.example https://*.ads.example ' +
      'https://firebaseinstallations.googleapis.com https://fcmregistrations.googleapis.com',
  ],
  ['an empty list allows all hosts', { VITE_ALLOWED_HOSTS: '' }, '*'],
  [
    "empty settings and an API on the app's own host add nothing",
    {
      VITE_API_BASE_URL: '/v1',
      VITE_PANEL_URL: '',
      VITE_ALLOWED_HOSTS: 'http://localhost:*',
      VITE_DIVAR_IMAGE_HOST: '',
      VITE_FIREBASE_APP_ID: '',
    },
    'http://localhost:*',
  ],
])('allowed hosts: %s', (_, changes, hosts) => {
  expect(allowedHosts({ ...settings, ...changes })).toBe(hosts)
})

test.each([
  ['VITE_API_BASE_URL', 'https://API.example:8443/panel/v1/'],
  ['VITE_API_BASE_URL', 'http://127.0.0.1:8080/v1'],
  ['VITE_PUBLIC_SITE_URL', 'https://املاک.example/fa'],
  ['VITE_ALLOWED_HOSTS', ' *.media.example  https://cdn.example/ http://localhost:* '],
  ['VITE_TELEMARKETING_PHONES', '09120000101, 09120000102'],
])('%s=%s is accepted', (name, value) => {
  checkSettings({ ...settings, [name]: value })
})

test.each([
  ['VITE_API_BASE_URL', 'api.example/v1'],
  ['VITE_API_BASE_URL', 'http://api.example/v1'],
  ['VITE_API_BASE_URL', 'https://api.example'],
  ['VITE_API_BASE_URL', 'https://api.example/V1'],
  ['VITE_PUBLIC_SITE_URL', 'www.example'],
  ['VITE_PUBLIC_SITE_URL', 'https://www.example/agent/'],
  ['VITE_PANEL_URL', 'web.example'],
  ['VITE_PANEL_URL', 'https://web.example,'],
  ['VITE_ALLOWED_HOSTS', 'https://media.example/uploads'],
  ['VITE_ALLOWED_HOSTS', 'https://media.example, https://cdn.example'],
  ['VITE_ALLOWED_HOSTS', 'https://*media.example'],
  ['VITE_ALLOWED_HOSTS', "https://media.example; script-src 'unsafe-inline'"],
  ['VITE_DIVAR_WEB_HOST', 'https://ads.example'],
  ['VITE_TELEMARKETING_PHONES', '0912 000 0101'],
  ['VITE_BANK_CARD_NUMBER', '6037-9900-0000-0000'],
  ['VITE_FIREBASE_API_KEY', ''],
])('%s=%s is refused, and the error names the setting', (name, value) => {
  expect(() => checkSettings({ ...settings, [name]: value })).toThrow(name)
})
