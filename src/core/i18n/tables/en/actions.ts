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
    trust: 'Agree only if you trust whoever it comes from.',
    prompt: 'Confirm that it is you',
  },
  questions: {
    there: {
      title: 'Are you at {{place}}?',
      message: '{{brand}} hears of it.',
      spot: 'Your orders go to “{{spot}}”.',
    },
    shift: {
      begin: 'Begin your shift at {{place}}?',
      end: 'End your shift at {{place}}?',
      message: '{{brand}} writes down the time.',
    },
    order: {
      title: 'Load an order into your bag?',
      message: '{{brand}} says what is in it. You pay nothing yet.',
    },
    offer: {
      title: 'Use “{{offer}}” now?',
      message: "It counts as used at {{brand}}, and that can't be taken back.",
    },
    act: {
      code: 'Let this code act for you at {{brand}}?',
      link: 'Let this link act for you at {{brand}}?',
      notification: 'Let this notification act for you at {{brand}}?',
      page: 'Let this page act for you at {{brand}}?',
      message: "It sends a request to {{host}} in your name. Orvik can't tell what comes of it.",
    },
    leave: {
      title: 'Leave Orvik?',
      code: 'This code opens another app: {{address}}',
      link: 'This link opens another app: {{address}}',
      notification: 'This notification opens another app: {{address}}',
      page: 'This page opens another app: {{address}}',
    },
    copy: 'Copy this text?',
    give: 'Give {{brand}} what you have copied?',
    calendar: 'Add “{{title}}” to your calendar?',
    tag: {
      write: { title: 'Write to this tag?', message: '“{{text}}” takes the place of what is on it.' },
      lock: {
        title: 'Lock this tag?',
        message: 'Only {{brand}} knows the password. Without it nobody can change the tag any more.',
      },
      unlock: { title: 'Unlock this tag?', message: 'Anybody can change it afterwards.' },
    },
    quote: '“{{text}}”',
  },
  saidBy: {
    code: 'A code says this, not Orvik',
    link: 'A link says this, not Orvik',
    notification: 'A notification says this, not Orvik',
    page: 'A web page says this, not Orvik',
  },
  unknownPage: 'A web page',
  identify: '{{brand}} wants to know that it is you',
  notByCodes: {
    title: "Codes and links can't do this",
    message: 'Orvik does this only when you ask for it yourself.',
  },
  notByNotifications: "Notifications can't do this",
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
    message: 'Please open this part of Orvik yourself, in the app.',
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
