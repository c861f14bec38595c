import { expect } from 'vitest'
import { page } from 'vitest/browser'

/** A text is matched whole, so that «ذخیره» is not «ذخیره و ادامه»; a pattern matches a part. */
type Name = string | RegExp

export const button = (name: Name) => page.getByRole('button', { name, exact: true })
export const heading = (name: Name) => page.getByRole('heading', { name, exact: true })
export const textbox = (name: Name) => page.getByRole('textbox', { name, exact: true })
/** Any control by its label, also a password's field, which has no role. */
export const field = (label: Name) => page.getByLabelText(label, { exact: true })
/** A sheet or a dialog by its title. */
export const dialog = (name: Name) => page.getByRole('dialog', { name, exact: true })
export const dialogButton = (name: Name) => page.getByRole('dialog').getByRole('button', { name, exact: true })

export const tap = (name: Name) => button(name).click()
export const shows = (text: Name) => expect.element(page.getByText(text, { exact: true })).toBeVisible()
export const showsPart = (text: string) => expect.element(page.getByText(text)).toBeVisible()
