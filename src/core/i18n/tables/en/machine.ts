export const machine = {
  actions: { topUpNow: 'Top up now' },
};
