import { notifierProvider } from '~/platform/providers/container'
import * as json from '../network/json'
import { AccountRecords } from './account_records'

/** What was typed and not sent yet, for Android may discard the page at any moment. */
export const typedTextsProvider = notifierProvider(() => new AccountRecords('typed_texts', json.text))
