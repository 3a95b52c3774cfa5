export const payment = {
  management: { title: 'Payment methods' },
  payAmount: 'Pay {{amount}}',
  successToast: 'Payment successful',
  errorTitle: 'Payment not made',
  refusals: {
    noMethods: 'No payment methods available',
    noPricing: 'No pricing information available for this card',
    noCurrency: "This card's price isn't set up properly yet. Please try again later.",
    twoCurrencies: 'These cards are sold in different currencies. Please buy them one after the other.',
    noTarget: "The card to renew or upgrade wasn't found. Please try again later.",
    signedOut: 'Please sign in to complete payment',
    notForSale: "This membership can't be bought right now.",
  },
};
