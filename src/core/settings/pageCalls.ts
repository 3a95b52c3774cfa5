/**
 * What a brand's page, a code or a link may call of the catalogue. A page makes the open calls by itself, as far as
 * they are about its own brand; nobody from outside makes the closed ones. Before all others the person is asked, and
 * so it is for every call that the catalogue gets and this table doesn't. A group's name stands for all its calls.
 */
import type { CallGroup, CallPath } from './endpoints';

type Rule = 'open' | 'closed';

export const PAGE_CALLS: Readonly<Partial<Record<string, Rule>>> = {
  Shop: 'open',
  'Product.lookup': 'open',
  Actions: 'open',
  'Cards.fulfillmentsAvailability': 'open',
  'Cards.order': 'open',
  'Card.orderStatus': 'open',
  'Cards.request': 'open',
  'Offer.request': 'open',
  'Offer.redeem': 'open',
  'Reward.request': 'open',
  'Message.request': 'open',

  // They answer with the tokens of the sign-in, hold records of all brands, or tell who has a number.
  Accounts: 'closed',
  Installations: 'closed',
  'Sync.sync': 'closed',
  'Sync.fetch': 'closed',
  'Persons.profile': 'closed',
  // Whoever has asked for the payment has seen its sum; these name none.
  'Cards.orderCommit': 'closed',
  'Cards.payCommit': 'closed',
} satisfies Partial<Record<CallGroup | CallPath, Rule>>;
