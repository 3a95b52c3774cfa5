export const sharing = {
  remind: 'Remind',
  shareMore: 'Share with more people',
};
