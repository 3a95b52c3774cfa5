export const cardEdit = {
  copyNumber: 'Copy card number',
  copyBarcode: 'Copy barcode',
  cardNumberInvalid: "This doesn't look like one of the brand's card numbers",
  barcode: 'Barcode',
  imageSelector: { yourPhoto: 'Your photo', page: 'Image {{number}} of {{total}}' },
  discardDialog: {
    titleManaged: 'Finish this later?',
    messageManaged: "What you entered here won't be kept.",
    buttonKeepEditing: 'Keep editing',
    buttonLater: 'Later',
  },
  form: {
    welcomeGift: 'Welcome gift',
    welcomeGiftMessage: 'Join today and get %offer%',
    usingOrvikProfile: 'Filled in from your Orvik profile',
  },
};
