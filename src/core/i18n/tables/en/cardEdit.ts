export const cardEdit = {
  copyNumber: 'Copy card number',
  copyBarcode: 'Copy barcode',
  cardNumberInvalid: "This doesn't look like one of the brand's card numbers",
  barcode: 'Barcode',
  imageSelector: { yourPhoto: 'Your photo', page: 'Image {{number}} of {{total}}' },
};
