export const common = {
  copiedToClipboard: 'Copied',
  copiedValueToClipboard: '{{value}} copied',
  notCopied: "That couldn't be copied",
  noMatch: 'No matches',
  savingsPercent: 'Save {{percent}}%',
  tabs: { Wallet: 'Wallet Tab', Discover: 'Discover Tab', Library: 'Card Library Tab', Me: 'Profile Tab' },
  searchCards: 'Search cards',
  copied: 'Copied',
  cannotBeUndone: "This can't be undone.",
  areYouSure: 'Are you sure?',
};
