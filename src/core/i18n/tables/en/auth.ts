export const auth = {
  updateMobile: 'Change phone number',
  value: 'All your loyalty cards, offers and rewards in one place',
  changeMobileSupportBody:
    "Hello,\n\nI'd like to change the phone number of my account and need your help.\n\nMy new number: ",
  updateMobileInfo: "We'll send a code to your new number. Cards that have your old number take the new one.",
  tellFriends: 'Tell your friends, too: what they send to your old number goes to whoever has it next.',
  newNumber: 'New number',
  sendCode: 'Send code',
  mobileUpdated: 'Your new number is ready',
  mobileCardsUpdated_one: '{{count}} card has it, too',
  mobileCardsUpdated_other: '{{count}} cards have it, too',
};
