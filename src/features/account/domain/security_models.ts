import * as json from '~/core/network/json'

export const PasswordStatus = json.model({ hasPassword: json.bool.or(false) })
export type PasswordStatus = json.Type<typeof PasswordStatus>
