export const auth = {
  updateMobile: 'Change phone number',
  value: 'All your loyalty cards, offers and rewards in one place',
};
