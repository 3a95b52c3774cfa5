export const bag = {
  gift: {
    packaging: 'Gift wrapping',
    message: 'Gift message',
  },
};
