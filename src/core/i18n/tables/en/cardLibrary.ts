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
  notEligibleTitle: "You can't get this card now",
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
};
