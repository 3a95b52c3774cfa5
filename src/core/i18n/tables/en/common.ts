export const common = {
  copiedToClipboard: 'Copied',
  copiedValueToClipboard: '{{value}} copied',
  notCopied: "That couldn't be copied",
  noMatch: 'No matches',
  savingsPercent: 'Save {{percent}}%',
  tabs: { Wallet: 'Wallet', Discover: 'Discover', Library: 'Card library', Me: 'Profile' },
  searchCards: 'Search cards',
  copied: 'Copied',
  cannotBeUndone: "This can't be undone.",
  tryAgainIn: 'Please try again in {{time}}.',
  areYouSure: 'Are you sure?',
  /** Between the parts of a list, and a label with what is said of it. */
  listSeparator: ', ',
  slide: 'Slide to confirm',
  labelled: '{{label}}: {{text}}',
  /** What a ring says to those who don't see it. */
  progress: { loading: 'Loading', success: 'Done', failed: "That didn't work" },
  /** Of what a link or a notification leads to: it is coming, and it waits for somebody who pays or writes. */
  opening: 'Opening…',
  opensAfterThis: "This opens as soon as you're done here.",
};
