export const bag = { gift: { packaging: 'Gift wrapping', message: 'Gift message' }, title: 'Shopping bag' };
