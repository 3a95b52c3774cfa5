export const cardLibrary = {
  dataMissingSupportBody:
    "Hello,\n\nI can't add this card because some of its details are missing.\n\nCard: {{cardId}}\nTime: {{timestamp}}",
  cta: {
    pricingUnavailable: 'Pricing Unavailable',
    joinNow: 'Join',
    renewNow: 'Renew',
    upgradeNow: 'Upgrade',
    buyGiftCard: 'Buy Gift Card',
  },
  notEligibleTitle: 'Not available to you',
  offerFailed: "What you can do with this card couldn't be checked.",
  membership: {
    newMember: 'New Member',
    perYearBreakdown: '({{price}}/yr)',
    tenure: {
      year: '/year',
      years: '/{{count}} yr',
      annual: 'annual',
      months: '/{{count}} mo',
      monthly: 'monthly',
      days: '/{{count}} days',
    },
  },
  alreadyHaveTitle: 'Already in your wallet',
  alreadyHaveMessage: 'You already have this card. Would you like to see it?',
  unavailable: "This card can't be opened right now. Please try again.",
  badgesNew: 'New',
  reason: { featured: 'Featured', popular: 'Popular', recommended: 'For you', 'new': 'New' },
  search: { resultsCount: 'Cards found: {{count}}' },
  seeAll: 'Shows all cards of this category',
  loading: 'Loading cards',
  empty: 'Brands that you can join will appear here.',
};
