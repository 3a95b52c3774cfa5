export const payment = {
  management: {
    title: 'Payment methods',
  },
};
