export const bag = {
  gift: { packaging: 'Gift wrapping', message: 'Gift message' },
  title: 'Shopping bag',
  itemAdmits_one: 'Admits {{count}}',
  itemAdmits_other: 'Admits {{count}}',
  insufficientStock: 'Not enough in stock',
};
