export const common = {
  copiedToClipboard: 'Copied',
  copiedValueToClipboard: '{{value}} copied',
  noMatch: 'No matches',
  savingsPercent: 'Save {{percent}}%',
};
