export const machine = {
  actions: { topUpNow: 'Top up now' },
  auth: {
    grabAndGo: 'Grab and go',
    onlyPayForWhatYouTake: 'You pay only for what you take',
    authorizeNowPayLater: 'Authorise now, pay when the door has closed',
    held: 'Up to {{amount}} is held until the door has closed.',
    addPaymentMethod: 'Add a card to open the door',
    opening: 'Opening the door',
    slow: 'The machine is taking longer than usual. If you leave, it stays shut and nothing is charged.',
  },
  success: {
    doorUnlocked: 'The door is open',
    takeWhatYouNeed: 'Take what you need. You pay only for what you take.',
  },
  error: {
    topUpRequired: 'Top up to open the door',
    machineInUse: 'Somebody is using the machine',
    machineUnavailable: "The machine isn't available",
    networkError: 'No connection',
    serviceError: "The machine can't be reached",
    authorizationFailed: 'The door stays shut',
    addAmountToContinue: 'Add {{amount}} to continue.',
    checkConnection: 'Check your connection and try again.',
  },
  network: { restored: 'Back online', readyToContinue: 'You can open the door now.' },
};
