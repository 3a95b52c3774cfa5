export const actions = {
  checkInFirst: {
    title: 'Check in first',
    message: 'Please check in first by scanning a QR code.',
  },
  cardFound: {
    title: 'Card Found',
    message: 'Your card has been restored to your wallet.',
  },
  cardHeld: {
    title: 'Card Already Added',
    message: 'You already have this card in your wallet.',
  },
  cardRefused: 'Cannot Add Card',
  inYourName: {
    code: 'Let this code act in your name?',
    link: 'Let this link act in your name?',
    page: 'Let this page act in your name?',
    read: 'It wants to read your data at {{name}}. Agree only if you trust whoever it comes from.',
    change: 'It wants to change something at {{name}}. Agree only if you trust whoever it comes from.',
    trust: 'Agree only if you trust whoever it comes from.',
    prompt: 'Confirm that it is you',
  },
  notByCodes: {
    title: "Codes and links can't do this",
    message: 'Orvik does this only when you ask for it yourself.',
  },
  toBeScanned: {
    title: 'Scan this code with Orvik',
    message: 'It works only while you stand before it.',
  },
  notYet: {
    title: 'Not available yet',
    message: "Orvik can't do this yet. It will come with an update.",
  },
  notFromOutside: {
    title: "This can't be opened",
    message: "Codes, links and brands' pages can't lead to this part of Orvik.",
  },
  failures: {
    input: 'Please check your input and try again',
    context: 'Unable to load required information. Please try again.',
    rule: 'This action is not allowed at this time',
    permission: 'You do not have permission to perform this action',
    network: 'Network connection failed. Please check your connection and try again.',
    system: 'A system error occurred. Please try again later.',
  },
};
