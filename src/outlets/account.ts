/** A customer location: an outlet, a KA store or a dealer, told apart by `acctType`. */
export interface Account {
  id: string
  acctType: 'Store' | 'KA' | 'KAStore' | 'Dealer'
  acctName: string
  acctCode?: string
  acctStatus?: string
  province?: string
  city?: string
  district?: string
  address?: string
  contactsName?: string
  mobilePhone?: string
}
