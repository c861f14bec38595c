import { expect, test } from 'vitest'
import { allowedHosts } from './content_security_policy.ts'

const settings = {
  VITE_API_BASE_URL: 'https://api.example/v1',
  VITE_PUBLIC_SITE_URL: 'https://www.example',
  VITE_PANEL_URL: 'https://web.example:8443/fa/',
  VITE_ALLOWED_HOSTS: 'https://media.example https://*.media.example',
  VITE_FIREBASE_APP_ID: '1:2:web:3',
}

test.each([
  [
    'the known hosts join those that are listed',
    {},
    'https://media.example https://*.media.example https://api.example https://web.example:8443 ' +
      'https://firebaseinstallations.googleapis.com https://fcmregistrations.googleapis.com',
  ],
  ['an empty list allows all', { VITE_ALLOWED_HOSTS: '' }, '*'],
  [
    "the app's own server, and a demo on this machine",
    {
      VITE_API_BASE_URL: '/v1',
      VITE_PANEL_URL: '',
      VITE_ALLOWED_HOSTS: 'http://localhost:*',
      VITE_FIREBASE_APP_ID: '',
    },
    'http://localhost:*',
  ],
])('%s', (_, changes, hosts) => {
  expect(allowedHosts({ ...settings, ...changes })).toBe(hosts)
})

test.each([
  ['VITE_API_BASE_URL', 'api.example/v1'],
  ['VITE_API_BASE_URL', 'http://api.example/v1'],
  ['VITE_API_BASE_URL', 'https://api.example'],
  ['VITE_PUBLIC_SITE_URL', 'www.example'],
  ['VITE_PANEL_URL', 'web.example'],
  ['VITE_ALLOWED_HOSTS', 'https://media.example/uploads'],
  ['VITE_ALLOWED_HOSTS', 'https://media.example, https://cdn.example'],
  ['VITE_ALLOWED_HOSTS', "https://media.example; script-src 'unsafe-inline'"],
])('%s=%s is refused by name', (name, value) => {
  expect(() => allowedHosts({ ...settings, [name]: value })).toThrow(name)
})
