export const auth = {
  updateMobile: 'Change phone number',
  value: 'All your loyalty cards, offers and rewards in one place',
  changeMobileSupportBody:
    "Hello,\n\nI'd like to change the phone number of my account and need your help.\n\nMy new number: ",
};
