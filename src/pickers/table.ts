import { accountPickers } from './accounts'
import { opportunityPickers } from './opportunities'
import { organisationPickers } from './organisations'
import { peoplePickers } from './people'
import { productPickers } from './products'

/** The plain pickers by the name of their page. */
export const pickers = {
  ...accountPickers,
  ...productPickers,
  ...opportunityPickers,
  ...peoplePickers,
  ...organisationPickers,
}
